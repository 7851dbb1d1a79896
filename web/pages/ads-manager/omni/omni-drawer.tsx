/*
 * Shows one campaign across its channels in a drawer with three levels: the list of channels, one
 * channel's ad sets and formats, and the editor of one format. A path signal of no, one or two
 * keys says which level is open. Opening an item lengthens the path, and going up shortens it once
 * the user agrees to leave any open form. The levels draw on one detail resource, and approval of
 * all channels is offered only at the top.
 */
import { useSignal } from '@preact/signals';
import { Check, ChevronLeft } from 'lucide-preact';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { awaitsApproval, type OmniChannel, type OmniDetail } from '#contract/ads-manager/omni.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { saveOnce } from '#core/saves/save.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { adsData } from '../ads-data.ts';
import { goals } from '../create/draft/goals.ts';
import { budgetText } from '../frame/ads-money.ts';
import { answerOf } from '../frame/failures.ts';
import { PlatformMark } from '../frame/marks.tsx';
import { FormPart } from '../frame/tick-chips.tsx';
import { mediaLibrary } from '../media/media-library.ts';
import { placesText } from './geo-chips.ts';
import { nothingYet, omniTitle, StateBadge } from './omni-words.tsx';
import { SlotEditor } from './slot-editor.tsx';

/**
 * False for a channel that was neither skipped nor failed; otherwise the reason, or the bare
 * status if none is given. Callers rely on the false: Channels falls back to the summary with
 * `||`, and ChannelParts leaves out the notice.
 */
const whyLeftOut = ({ status, reason }: OmniChannel) =>
  (status === 'skipped' || status === 'failed') && (reason ?? status);

/**
 * Without a reply the drawer stays open and no toast is shown from here.
 */
async function approveAll(omniId: string, close: () => void) {
  const reply = await answerOf(
    saveOnce(() => adsData.call('POST /ads-manager/omni/:omniId/approve-all', { params: { omniId }, body: {} })),
  );
  if (!reply) return;
  const { results = [] } = reply;
  // Approval can succeed in part. With 2 of 3 results ok, the toast counts 2 in the success tone,
  // but the drawer stays open because 2 is not 3. No results at all give a count of 0, an error
  // toast and an open drawer.
  const count = results.filter(({ ok }) => ok).length;
  // One dry-run result is enough to add the note; without one this is false and the toast has only
  // the count.
  const notLive =
    results.some(({ dryRun }) => dryRun) && lang('This feature is not live yet.', 'Huduma hii bado haijaanza.');
  toast(
    dotted(lang(`Approved ${count} channel(s)`, `Majukwaa ${count} yameidhinishwa`), notLive),
    count > 0 ? 'success' : 'error',
  );
  // Else the drawer stays: it shows why.
  if (count > 0 && count === results.length) close();
}

function ChannelSummary({ channel }: { channel: OmniChannel }) {
  const { adSets = [], slots = [] } = channel;
  const ads = sumBy(adSets, (branch) => branch.ads?.length);
  // Any status other than 'ok' counts as needing review, including one added later.
  const flagged = slots.filter(({ status }) => status !== 'ok').length;
  return (
    <>
      {lang(
        `${adSets.length} ad set(s) · ${ads} ad(s) · ${slots.length} format(s)`,
        `Seti ${adSets.length} · matangazo ${ads} · miundo ${slots.length}`,
      )}
      {flagged > 0 && (
        <strong>
          {' '}
          ·{' '}
          {lang(`${counted(flagged, 'format needs', 'formats need')} review`, `miundo ${flagged} inahitaji kukaguliwa`)}
        </strong>
      )}
    </>
  );
}

function Channels({
  detail: { omni, channels = [] },
  onOpen,
}: {
  detail: OmniDetail;
  onOpen: (platform: string) => void;
}) {
  // The list of channels is followed by platform, not by position: a click passes the platform on,
  // and the drawer finds the channel again by it.
  return (
    <>
      <Text tone="neutral">{dotted(goals.label(omni.objective), budgetText(omni), placesText(omni))}</Text>
      <FormPart title={lang('Channels', 'Majukwaa')}>
        {channels.length === 0 && nothingYet()}
        <ItemList>
          {channels.map((channel) => (
            <Item
              key={channel.platform}
              leading={<PlatformMark platform={channel.platform} />}
              title={platformLabel(channel.platform)}
              detail={whyLeftOut(channel) || <ChannelSummary channel={channel} />}
              trailing={<StateBadge state={channel.status} />}
              onClick={() => onOpen(channel.platform)}
            />
          ))}
        </ItemList>
      </FormPart>
    </>
  );
}

/**
 * Ad sets, ads and copy are only displayed here. The formats alone lead a level deeper, by their
 * slotKey. The notice repeats why a channel was left out, since its row in the list is no longer
 * in view.
 */
function ChannelParts({ channel, onOpen }: { channel: OmniChannel; onOpen: (slotKey: string) => void }) {
  const { adSets = [], copy = [], slots = [] } = channel;
  const reason = whyLeftOut(channel);
  return (
    <>
      {reason && <Notice tone="warning">{reason}</Notice>}
      {adSets.map(({ adSet, ads = [] }, index) => (
        <FormPart
          key={index}
          title={`${lang('Ad set', 'Seti ya matangazo')}: ${adSet.name}`}
          aside={<StateBadge state={adSet.status} />}
        >
          {ads.length === 0 && nothingYet()}
          <ItemList>
            {ads.map(({ name, status, creative }) => {
              // An ad without a creative counts as 0 media and 0 variants.
              const [media, variants] = [creative?.mediaIds?.length ?? 0, creative?.copyVariantIds?.length ?? 0];
              const detail = lang(
                `Creative: ${media} media · ${variants} copy variant(s)`,
                `Picha ${media} · matoleo ya maandishi ${variants}`,
              );
              return <Item key={name} title={name} detail={detail} trailing={<StateBadge state={status} />} />;
            })}
          </ItemList>
        </FormPart>
      ))}
      {copy.length > 0 && (
        <FormPart title={lang('AI copy variants', 'Matoleo ya maandishi ya AI')}>
          <ItemList>
            {copy.map(({ headline, primaryText }, index) => (
              <Item key={index} title={headline} detail={primaryText} />
            ))}
          </ItemList>
        </FormPart>
      )}
      <FormPart title={lang('Ad formats', 'Miundo ya matangazo')}>
        {slots.length === 0 && nothingYet()}
        <ItemList>
          {slots.map(({ slotKey, placement, requirement, note, status }) => (
            <Item
              key={slotKey}
              title={placement}
              detail={dotted(requirement, note)}
              trailing={<StateBadge state={status} />}
              onClick={() => onOpen(slotKey)}
            />
          ))}
        </ItemList>
      </FormPart>
    </>
  );
}

function OmniDrawer({ omniId, close }: { omniId: string; close: () => void }) {
  const resource = adsData.useResource('GET /ads-manager/omni/:omniId/detail', { params: { omniId } });
  // [] is the list of channels, ['meta'] one channel, and a second entry a format of it. The
  // length doubles as the index into `levels` for the title, so the two must keep the same order.
  const path = useSignal<[platform?: string, slotKey?: string]>([]);
  const [platform, slotKey] = path.value;
  // goUp() leads to the list and goUp('meta') to that channel. It asks first because the format
  // editor may hold unsaved input; on a refusal the path stays. Going deeper does not ask, as the
  // upper levels hold no form.
  async function goUp(channelOf?: string): Promise<void> {
    if (await mayLeaveForms()) path.value = channelOf ? [channelOf] : [];
  }
  // Both are undefined until the detail has arrived, which is why the title and the path row read
  // them with fallbacks.
  const { omni, channels } = dataOf(resource) ?? {};
  const channel = channels?.find((each) => each.platform === platform);
  // Looked up among the campaign's formatSlots, not in the channel's own slots; the slotKey joins
  // the two.
  const slot = omni?.formatSlots?.find((each) => each.slotKey === slotKey);
  const levels = [
    lang('Channels', 'Majukwaa'),
    lang('Ad sets, ads & formats', 'Seti, matangazo na miundo'),
    lang('Format & preview', 'Muundo na mwonekano'),
  ];

  // Hidden as soon as a channel is open, because it acts on the whole campaign.
  const approveButton = omni && awaitsApproval(omni) && !platform && (
    <Button variant="primary" icon={Check} onClick={() => approveAll(omniId, close)}>
      {lang('Approve all', 'Idhinisha yote')}
    </Button>
  );

  // Goes by what was found, not by the length of the path. If a key matches nothing in the loaded
  // detail, the level above it is drawn instead of an empty editor. The media library is requested
  // only once a format is open.
  function level(detail: OmniDetail) {
    if (!channel) return <Channels detail={detail} onOpen={(chosen) => (path.value = [chosen])} />;
    if (!slot) return <ChannelParts channel={channel} onOpen={(chosen) => (path.value = [platform, chosen])} />;
    return (
      <Loaded resource={mediaLibrary()}>
        {(library) => <SlotEditor omniId={omniId} channel={channel} slot={slot} library={library} />}
      </Loaded>
    );
  }

  // Back passes `slotKey && platform`: from a format that is the platform, which leads to the
  // channel; from a channel it is undefined, which leads to the list. It thus climbs one level,
  // while the campaign's name jumps to the top.
  return (
    <Drawer
      size="large"
      title={omni ? `${omni.name} — ${levels[path.value.length]}` : omniTitle()}
      description={omniTitle()}
      footer={approveButton}
    >
      <Stack gap="large">
        {platform && (
          <Row>
            <Button size="small" icon={ChevronLeft} onClick={() => goUp(slotKey && platform)}>
              {WORDS.back()}
            </Button>
            <Button variant="link" onClick={() => goUp()}>
              {omni?.name}
            </Button>
            ▸
            <Button variant="link" onClick={() => goUp(platform)}>
              {platformLabel(platform)}
            </Button>
            {slotKey && `▸ ${slot?.placement ?? slotKey}`}
          </Row>
        )}
        <Loaded resource={resource}>{level}</Loaded>
      </Stack>
    </Drawer>
  );
}

/**
 * The close function from openDialog is handed down to approveAll, which calls it once all
 * channels are approved.
 */
export const openOmniDrawer = (omniId: string) => openDialog((close) => <OmniDrawer omniId={omniId} close={close} />);
