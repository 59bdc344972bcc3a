/*
 * Lists the fields of the layout records for the description system, which lets generic code reach
 * them by name. The names here are the members' own, so renaming a member means changing its entry
 * too.
 */
#include "debug/data/LocalConfigEntries.h"

namespace Zelk::LocalConfigs {

DESCRIBE(LocalConfigEntryBase, FIELD(Uid));
// Has no base, as a link lives inside a level's Links and carries no Uid.
DESCRIBE(LevelLink, FIELD(Center), FIELD(Points));
DESCRIBE(LevelConfigEntry, BASE(LocalConfigEntryBase), FIELD(FileNames), FIELD(Position), FIELD(Links), FIELD(Size),
         FIELD(ScoreCoefs));
DESCRIBE(POIContentConfigEntry, BASE(LocalConfigEntryBase), FIELD(POIEntityUid), FIELD(Row), FIELD(Column),
         FIELD(AspectRatio), FIELD(Category), FIELD(ImageUrl), FIELD(VideoUrl), FIELD(TextUrl), FIELD(SocialUrl),
         FIELD(SocialUrlName), FIELD(AuthorAvatarUrl), FIELD(PreviewText), FIELD(TitleText));
DESCRIBE(POIEntityConfigEntry, BASE(LocalConfigEntryBase), FIELD(Name), FIELD(Type), FIELD(SortOrder),
         FIELD(POILocationUid), FIELD(Icon), FIELD(SubName), FIELD(MapIcon));
DESCRIBE(POILocationConfigEntry, BASE(LocalConfigEntryBase), FIELD(Name), FIELD(Country), FIELD(TextUid),
         FIELD(CountryName));

}  // namespace Zelk::LocalConfigs
