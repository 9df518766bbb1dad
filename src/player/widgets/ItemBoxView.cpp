#include "widgets/ItemBoxView.h"

#include "reflection/Type.h"

// Scripts can pass a view as a table: box:SetItemBoxView{Image_1 = {IconType = ..., IconName = "frame_item_3"}}.
namespace Ostra {

const MemberTable<ItemBoxRectTransform> kItemBoxRectTransform = Members<&ItemBoxRectTransform::AnchoredPosition3D,
    &ItemBoxRectTransform::SizeDelta, &ItemBoxRectTransform::AnchorMax, &ItemBoxRectTransform::AnchorMin,
    &ItemBoxRectTransform::Pivot, &ItemBoxRectTransform::LocalScale>{};

const MemberTable<ItemBoxImageParam> kItemBoxImageParam = Members<&ItemBoxImageParam::IconType,
    &ItemBoxImageParam::IconName, &ItemBoxImageParam::IsButton, &ItemBoxImageParam::RectTransform>{};

const MemberTable<ItemBoxTextParam> kItemBoxTextParam = Members<&ItemBoxTextParam::Text, &ItemBoxTextParam::ChangeColor,
    &ItemBoxTextParam::Color, &ItemBoxTextParam::Size>{};

const MemberTable<ItemBoxData> kItemBoxData =
    Members<&ItemBoxData::ItemType, &ItemBoxData::RefObj, &ItemBoxData::ListID>{};

const MemberTable<ItemBoxAddShowType> kItemBoxAddShowType =
    Members<&ItemBoxAddShowType::itemBoxNumShowType, &ItemBoxAddShowType::num, &ItemBoxAddShowType::needNum>{};

const MemberTable<ItemBoxViewParam> kItemBoxViewParam = Members<&ItemBoxViewParam::Image_1, &ItemBoxViewParam::Image_2,
    &ItemBoxViewParam::Image_3, &ItemBoxViewParam::Image_4, &ItemBoxViewParam::Image_5,
    &ItemBoxViewParam::Image_LeftBottom, &ItemBoxViewParam::Image_LeftUp, &ItemBoxViewParam::Image_StarBackground,
    &ItemBoxViewParam::Image_Attr, &ItemBoxViewParam::StarNum, &ItemBoxViewParam::TupoLevel,
    &ItemBoxViewParam::Text_LeftUp, &ItemBoxViewParam::Text_RightBottom, &ItemBoxViewParam::Text_Bottom,
    &ItemBoxViewParam::MiddleText, &ItemBoxViewParam::Text_Attr, &ItemBoxViewParam::ShowLineUpOrLuckType,
    &ItemBoxViewParam::BoxData, &ItemBoxViewParam::showAddType>{};

}  // namespace Ostra
