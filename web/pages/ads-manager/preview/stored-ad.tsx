/*
 * Previews an ad that already exists, with notices above the drawing. The media library has to
 * load first, as it feeds both adProblems and AdMockUp. The specs are optional: until they are
 * there, the drawing appears without notices.
 */
import { type Ad, type Campaign, platformOf } from '#contract/ads-manager/campaign.ts';
import { adProblems, blocks } from '#contract/ads-manager/media-rules.ts';
import { companyName } from '#core/session/session-store.ts';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { activeClient } from '../ads-data.ts';
import { problemText } from '../media/fit-words.ts';
import { mediaLibrary, mediaSpecs } from '../media/media-library.ts';
import { AdMockUp, frameOn } from './ad-mock-up.tsx';

export const advertiserName = () => activeClient.value?.name ?? companyName();

/** An existing ad, under whatever is wrong with its media. A library that cannot be read says so, and blames no ad. */
export function StoredAdPreview({ ad, campaign }: { ad: Ad; campaign: Campaign }) {
  // An ad stored without a creative is drawn as an empty one.
  const { creative = {} } = ad;
  const platform = platformOf(campaign);
  // The creative is spread first, so the campaign's platform and channel win over fields of the
  // same name. An ad counts as live once it has an externalId.
  const outline = { ...creative, platform, channel: campaign.channel, isLive: Boolean(ad.externalId) };
  const specs = dataOf(mediaSpecs);
  return (
    <Loaded resource={mediaLibrary()}>
      {(library) => (
        <Stack>
          {specs &&
            adProblems(outline, library, specs).map((problem, index) => (
              <Notice key={index} tone={blocks(problem) ? 'danger' : 'warning'}>
                {problemText(problem)}
              </Notice>
            ))}
          <AdMockUp
            platform={platform}
            frame={frameOn(platform, campaign.channel)}
            advertiser={advertiserName()}
            creative={creative}
            library={library}
          />
        </Stack>
      )}
    </Loaded>
  );
}
