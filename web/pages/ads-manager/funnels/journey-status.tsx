/*
 * Shows how a funnel's journey stands and offers the one action that fits it. A video story can be
 * published and chained until it is fully wired; other journeys list their audiences and can send
 * contacts again. Both actions run through `runAds`, which also gets the words for the result.
 */
import { platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import type { Funnel, Journey } from '#contract/ads-manager/automation.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { adsData, funnels } from '../ads-data.ts';
import { runAds } from '../frame/failures.ts';
import { storyState, thresholdText } from './funnel-rules.ts';

/**
 * The journey comes beside its funnel because the caller has already checked that it is there.
 */
interface JourneyProps {
  funnel: Funnel;
  journey: Journey;
}

/**
 * The message depends on how far the chaining came: 2 wired of 3 says that the rest will follow, 3
 * of 3 that the story is complete. Without a success the funnels are marked stale, so the card
 * shows what the service really holds.
 */
async function publishStory({ pipelineId }: Funnel): Promise<void> {
  const isPublished = await runAds(
    () => adsData.call('POST /ads-manager/journeys/:pipelineId/publish', { params: { pipelineId } }),
    ({ wired = 0, total = 0 }) =>
      wired === total
        ? lang(
            'Story is on Meta, paused, with every step chained. Turn the campaign on when ready.',
            'Hadithi iko Meta, imesitishwa, na kila hatua imeunganishwa. Washa kampeni ukiwa tayari.',
          )
        : lang(
            `${wired} of ${counted(total, 'step')} chained so far. The rest finish on their own within the hour.`,
            `Hatua ${wired} kati ya ${total} zimeunganishwa. Zilizobaki zitakamilika zenyewe ndani ya saa moja.`,
          ),
  );
  // A publishing that broke off may have reached Meta all the same.
  if (!isPublished) funnels().invalidate();
}

/**
 * Counts missing from the answer are worded as 0.
 */
const syncContacts = ({ pipelineId }: Funnel) =>
  runAds(
    () => adsData.call('POST /ads-manager/journeys/:pipelineId/sync', { params: { pipelineId } }),
    ({ contacts = 0, lists = 0 }) =>
      lang(
        `${counted(contacts, 'contact')} sent to ${counted(lists, 'list')}`,
        `Anwani ${contacts} zimetumwa kwenye orodha ${lists}`,
      ),
  );

/**
 * The button stays until `wiredAt` is set, not just until the first publishing. A draft offers to
 * publish; any other status offers to finish the chaining, through the same call.
 */
function StoryStatus({ funnel, journey }: JourneyProps) {
  // A journey without these values is described with 50% and 30 days.
  const [watched, days] = [thresholdText(journey.threshold ?? 50), journey.retentionDays ?? 30];
  return (
    <Row>
      {!journey.wiredAt && (
        <Button
          size="small"
          busyLabel={lang(
            'Publishing and chaining (about 30 seconds a step)…',
            'Inachapisha na kuunganisha (kama sekunde 30 kwa hatua)…',
          )}
          onClick={() => publishStory(funnel)}
        >
          {funnel.status === 'draft'
            ? lang('Publish & chain', 'Chapisha na uunganishe')
            : lang('Finish chaining', 'Maliza kuunganisha')}
        </Button>
      )}
      <Badge tone={journey.wiredAt ? 'success' : 'warning'}>{storyState(journey, funnel.status)}</Badge>
      <span class="muted">
        {lang(
          `Moves on after ${watched} of a video · restarts after ${counted(days, 'day')}`,
          `Huendelea baada ya ${watched} ya video · huanza upya baada ya siku ${days}`,
        )}
      </span>
    </Row>
  );
}

/**
 * Going through `PLATFORMS` names each platform once and in a fixed order, however the audiences
 * are sorted. Two audiences on one platform count as 2 in the badge but give a single name.
 */
function FollowStatus({ funnel, journey: { audiences = [], lastSyncAt } }: JourneyProps) {
  const platforms = PLATFORMS.filter((key) => audiences.some(({ platform }) => platform === key)).map((key) =>
    platformLabel(key),
  );
  return (
    <Row>
      <Badge tone="success">{lang(counted(audiences.length, 'audience'), `Hadhira ${audiences.length}`)}</Badge>
      <span class="muted">
        {dotted(
          ...platforms,
          lastSyncAt && `${lang('contacts synced', 'anwani zilisawazishwa')} ${formatCalendarDate(lastSyncAt)}`,
        )}
      </span>
      <Button size="small" onClick={() => syncContacts(funnel)}>
        {lang('Sync contacts', 'Sawazisha anwani')}
      </Button>
    </Row>
  );
}

/**
 * Any kind other than 'video_sequence' is drawn as a follow journey, so a new kind needs its own
 * branch here.
 */
export const JourneyStatus = (props: JourneyProps) =>
  props.journey.kind === 'video_sequence' ? <StoryStatus {...props} /> : <FollowStatus {...props} />;
