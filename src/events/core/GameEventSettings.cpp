/*
 * Lists by name the fields of the structs marked DESCRIBED in the header; a field added to one of
 * them must be added to its list here too, or the description leaves it out.
 */
#include "events/core/GameEventSettings.h"

namespace Zelk {

DESCRIBE(TileKindSpritePair, FIELD(tileKind), FIELD(sprite));
DESCRIBE(EventGenericModalPaletteSettings, FIELD(TitleColor), FIELD(FrameOutlineColor), FIELD(FrameBackgroundBaseColor),
         FIELD(FrameBackgroundGradient));
DESCRIBE(SideMapLevelsConfig, FIELD(Name), FIELD(Levels));
DESCRIBE(GameEventSettings, FIELD(MainCharacterNameLocalizationUid), FIELD(PromotionAnimationName),
         FIELD(DemotionAnimationName), FIELD(normalTileReskin), FIELD(EventGenericModalPaletteSettings), FIELD(Palette),
         FIELD(CellBgs), FIELD(TransitionPrefab), FIELD(LevelsConfigs), FIELD(Theme));

}  // namespace Zelk
