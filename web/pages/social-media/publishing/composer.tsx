/*
 * Draws the page for writing one post: an editor on one side and a preview on the other. Neither
 * holds the post itself; both read the shared draft signals, so typing in the editor changes the
 * preview at once. The editor works out the TikTok state once and gives the same object to its
 * panel, to the publish button and to the submission. Opening the page also brings back the client
 * for whom a kept draft was begun.
 */
import { useSignal } from '@preact/signals';
import { Link2, Plus, Send } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { providerLabel, PROVIDERS, takesPosts } from '#contract/social-media/connection.ts';
import { isVideoUrl } from '#contract/social-media/post.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField, TimeField } from '#ui/form/date-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { MediaTile } from '#widgets/media-view.tsx';
import { profileLabel, ProviderChip } from '../connections/providers.tsx';
import { smOpenConnectProfileModal, smOpenPublishModal } from '../frame/openers.ts';
import { OverXLimit } from '../posts/over-x-limit.tsx';
import { connections } from '../social-data.ts';
import { AttachmentsField } from './attachments-field.tsx';
import {
  accountFor,
  connectFirstText,
  currentBody,
  draft,
  resumeClient,
  submitDraft,
  targets,
} from './composer-draft.ts';
import { TikTokPanel, useTikTok } from './tiktok-panel.tsx';

/**
 * Only networks that take posts are offered. This order is also the order in which chosen networks
 * are stored.
 */
const PLATFORMS = PROVIDERS.filter(takesPosts);

/**
 * Checks only how the address begins; whether it can be reached or is an image is not tested here.
 */
async function attachByUrl(): Promise<void> {
  const question = lang(
    'Enter a public image or video URL. Instagram publishing requires a public media URL.',
    'Weka kiungo cha wazi cha picha au video. Instagram inahitaji kiungo cha wazi.',
  );
  const url = (await vxPrompt(question))?.trim();
  // A dismissed question and an answer of spaces only both end here without a message.
  if (!url) return;
  if (/^https?:\/\//i.test(url)) {
    draft.attachments.add(url);
    toast(lang('Media URL attached', 'Kiungo kimeambatishwa'));
  } else {
    toast(
      lang('Use a full public URL starting with http or https', 'Tumia kiungo kamili kinachoanza na http au https'),
      'error',
    );
  }
}

function Platforms() {
  const chosen = draft.platforms.value;
  // Keeps each platform whose chosen state differs from being the pressed one, which flips that
  // one and leaves the rest. With [a, c] chosen, pressing b gives [a, b, c], and pressing a gives
  // [c]. Since it filters `PLATFORMS`, the order does not depend on the order of the presses.
  const toggle = (pressed: string) =>
    (draft.platforms.value = PLATFORMS.filter((platform) => chosen.includes(platform) !== (platform === pressed)));
  // Waits for the loaded connections; before that each chosen network would be reported as
  // unconnected.
  const missing = connections().data && connectFirstText();
  // An agency has several clients' profiles on one network.
  const named = targets.value.map(profileLabel);
  // The warning takes the place of the hint and of the profile names. The connect button appears
  // only for a loaded, empty list, not while it is still loading.
  return (
    <Stack gap="tight">
      <Row>
        {PLATFORMS.map((platform) => (
          <ProviderChip provider={platform} pressed={chosen.includes(platform)} onClick={() => toggle(platform)}>
            {providerLabel(platform)}
          </ProviderChip>
        ))}
      </Row>
      <Text size="small" tone={missing ? 'warning' : 'neutral'}>
        {missing ||
          lang(
            'Posts go to the connected profile for each selected platform.',
            'Chapisho huenda kwenye akaunti ya kila mtandao uliochagua.',
          )}
        {!missing && named.length > 0 && <strong> {named.join(', ')}</strong>}
      </Text>
      {connections().data?.length === 0 && (
        <Row>
          <Button size="small" icon={Plus} onClick={smOpenConnectProfileModal}>
            {lang('Connect a profile', 'Unganisha akaunti')}
          </Button>
        </Row>
      )}
    </Stack>
  );
}

function PreviewMedia() {
  const { urls, thumbnail } = draft.attachments;
  // Only the first attachment is pictured; the badge tells how many there are.
  const [first] = urls.value;
  // The thumbnail stands in only for a video. For an image, or a video without a thumbnail, this
  // is falsy and the attachment itself is shown.
  const cover = first && isVideoUrl(first) && thumbnail.value;
  return (
    <div class="post-preview-media">
      {first ? (
        <MediaTile
          url={cover || first}
          label={cover ? lang('Video thumbnail', 'Jalada la video') : lang('Preview media', 'Mwonekano wa picha')}
        />
      ) : (
        lang('🖼️ Add media above', '🖼️ Ongeza picha au video')
      )}
      {urls.value.length > 1 && <Badge>1/{urls.value.length}</Badge>}
    </div>
  );
}

function Preview() {
  // The network picked for the preview alone; it changes nothing in the draft.
  const wanted = useSignal('');
  // With no network chosen yet, the preview can be tried for each of them.
  const offered = draft.platforms.value.length > 0 ? draft.platforms.value : PLATFORMS;
  // A picked network that has since been unchosen is passed over for the first one offered.
  // `wanted` keeps it, so it comes back once that network is chosen again.
  const platform = offered.find((one) => one === wanted.value) ?? offered[0] ?? '';
  // Falls back to the first connection of whatever network, so the preview shows a real name where
  // it can.
  const account = accountFor(platform) ?? connections().data?.[0];
  // An empty display name also falls through to the network's label, which `??` would not do.
  const name = account?.displayName || providerLabel(platform);
  const title = lang('Preview', 'Mwonekano');
  const options = offered.map((value) => ({ value, label: providerLabel(value) }));
  return (
    <Card
      title={title}
      actions={
        <FilterSelect label={title} options={options} value={platform} onChange={(next) => (wanted.value = next)} />
      }
    >
      <div class="post-preview">
        <Row wrap={false}>
          <Avatar name={name} />
          <div>
            <Text block strong>
              {name}
            </Text>
            <Text size="small" tone="neutral">
              {dotted(
                account?.accountHandle || '@yourhandle',
                draft.isScheduled.value ? lang('Scheduled', 'Limepangwa') : lang('Just now', 'Sasa hivi'),
              )}
            </Text>
          </div>
        </Row>
        <p class="post-text">
          {currentBody.value || lang('Your caption preview will appear here.', 'Maelezo yako yataonekana hapa.')}
        </p>
        <PreviewMedia />
      </div>
    </Card>
  );
}

function Editor() {
  const { attachments, caption, isScheduled } = draft;
  // Called on each render with the present targets and video, so the TikTok rules follow what is
  // chosen and attached.
  const tikTok = useTikTok(targets.value, attachments.video.value, draft.tikTokChoices);
  // Uploads still running hold back both buttons, so that a post is not sent before its files are
  // there.
  const isBusy = draft.isSending.value || attachments.pending.value > 0;
  // The gate from TikTok blocks publishing only and is shown as the button's title; a draft can
  // still be saved. The character count covers the caption alone, whereas `OverXLimit` gets the
  // joined text with the hashtags and appears only when an X account is among the targets.
  return (
    <Card>
      <Stack>
        <Platforms />
        <FormGrid>
          <TextAreaField
            id="post-text"
            rows={6}
            field={caption}
            label={lang('Caption', 'Maelezo')}
            hint={
              <>
                {lang(`${caption.value.length} / 2,200 characters`, `Herufi ${caption.value.length} / 2,200`)}{' '}
                {targets.value.some(({ provider }) => provider === 'x') && <OverXLimit text={currentBody.value} />}
              </>
            }
          />
          <TextField
            id="sm-compose-hashtags"
            field={draft.hashtags}
            label={lang('Hashtags', 'Hashtag')}
            placeholder="#ujenzi #ofa"
          />
          <TextField
            id="sm-compose-utm"
            field={draft.campaign}
            label={lang('Campaign name for links (UTM)', 'Jina la kampeni la viungo (UTM)')}
          />
        </FormGrid>
        <Stack gap="tight">
          <AttachmentsField attachments={attachments}>
            <Button size="small" icon={Link2} onClick={attachByUrl}>
              {lang('Add by URL', 'Ongeza kwa kiungo')}
            </Button>
          </AttachmentsField>
          <Text size="small" tone="neutral">
            {lang(
              'Use public image or video URLs. Instagram publishing requires a public media URL.',
              'Tumia viungo vya wazi vya picha au video. Instagram inahitaji kiungo cha wazi.',
            )}
          </Text>
        </Stack>
        <TikTokPanel tikTok={tikTok} title={currentBody.value} />
        <SwitchField id="schedule-toggle" field={isScheduled} label={lang('Schedule for later', 'Panga kwa baadaye')} />
        {isScheduled.value && (
          <FormGrid>
            <DateField id="sm-schedule-date" field={draft.day} label={WORDS.date()} />
            <TimeField
              id="sm-schedule-time"
              field={draft.time}
              label={lang('Time', 'Saa')}
              hint={lang('East Africa Time; 09:00 when left empty.', 'Saa za Afrika Mashariki; 09:00 ikiachwa wazi.')}
            />
          </FormGrid>
        )}
        <Row justify="end">
          <Button disabled={isBusy} onClick={() => submitDraft('draft', tikTok)}>
            {lang('Save Draft', 'Hifadhi Rasimu')}
          </Button>
          <Button
            id="sm-compose-publish"
            variant="primary"
            icon={Send}
            disabled={isBusy || !!tikTok.gate}
            title={tikTok.gate}
            onClick={() => submitDraft('publish', tikTok)}
          >
            {lang('Publish', 'Chapisha')}
          </Button>
        </Row>
      </Stack>
    </Card>
  );
}

export function View() {
  // `void` keeps the promise from being returned, since an effect may return only a cleanup
  // function. The empty list makes it run once each time the page is opened, not at each
  // keystroke.
  useEffect(() => void resumeClient(), []);
  // The two parts need no props, as they meet in the shared draft. The action beside the title
  // leads to the sheet for several accounts, which keeps a draft of its own.
  return (
    <Screen
      id="tab-compose"
      title={lang('Compose', 'Andika')}
      moreActions={[
        { label: lang('Post to several accounts', 'Chapisha kwenye akaunti kadhaa'), run: () => smOpenPublishModal() },
      ]}
    >
      <Grid columns="main-side" align="start">
        <Editor />
        <Preview />
      </Grid>
    </Screen>
  );
}
