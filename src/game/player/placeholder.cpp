namespace Ostra {}
