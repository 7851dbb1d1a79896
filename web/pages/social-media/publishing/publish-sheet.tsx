/*
 * Opens a sheet for sending one post to several accounts and keeps it open until the post has gone
 * out or is given up. Each opening makes its own draft, which is first filled from what was kept
 * before and only then shown. Text, ticks, attachments and time are all signals of that draft,
 * shared by the fields, the submission and the guard against closing. When a submission does not
 * succeed, the sheet stays, lists the outcome for each account and offers a retry.
 */
import { Images, Send } from 'lucide-preact';
import { connectionName } from '#contract/social-media/connection.ts';
import { counted } from '#contract/wording.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { MediaTile } from '#widgets/media-view.tsx';
import { ProviderIcon } from '../connections/providers.tsx';
import { libraryOf } from '../media/media-rules.ts';
import { OverXLimit } from '../posts/over-x-limit.tsx';
import { connections, posts } from '../social-data.ts';
import { AttachmentsField } from './attachments-field.tsx';
import type { Attachments } from './attachments.ts';
import { ChannelList } from './channel-list.tsx';
import { keepClient } from './kept-client.ts';
import type { Outcome } from './publish.ts';
import { createSheetDraft, type SheetDraft, submitSheet } from './sheet-draft.ts';
import { TikTokPanel, useTikTok } from './tiktok-panel.tsx';

/**
 * Limits how many previews are drawn at once; `libraryOf` decides which come first.
 */
const LIBRARY_TILES = 30;

async function pickFromLibrary(attachments: Attachments): Promise<unknown> {
  // The library is derived from the posts, so they have to be loaded before it can be shown.
  const loaded = await posts().load();
  if (!loaded.ok) return toast(failureText(loaded), 'error');
  const urls = libraryOf(loaded.data).slice(0, LIBRARY_TILES);
  if (urls.length === 0)
    return toast(
      lang('No media in library. Upload an image first.', 'Hakuna faili kwenye maktaba. Pakia picha kwanza.'),
      'info',
    );
  const picked = await openDialog<string>((pick) => (
    <Dialog id="smLibraryPicker" size="large" title={lang('Pick from Media Library', 'Chagua kutoka Maktaba')}>
      <div class="media-grid">
        {urls.map((url) => (
          <button type="button" class="media-open" onClick={() => pick(url)}>
            <MediaTile url={url} />
          </button>
        ))}
      </div>
    </Dialog>
  ));
  // Nothing is picked when the dialog is just closed, and then neither the attachment nor the
  // message follows.
  if (picked) attachments.add(picked);
  return picked && toast(lang('Media added', 'Faili limeongezwa'));
}

/** Every screenshot comes as `image.png`. */
function namePasted(file: File, position: number): File {
  // A file with a name of its own is kept as it is; only nameless and generic ones are renamed
  // below.
  if (file.name && file.name !== 'image.png') return file;
  // The ending comes from the type, without signs that do not belong in one: image/jpeg gives
  // jpeg, image/svg+xml gives svgxml, and an empty type gives png.
  const ending = file.type.split('/')[1]?.replaceAll(/[^a-z0-9]/gi, '') || 'png';
  // The position tells apart files pasted together, which can share the same millisecond. The type
  // is passed on because a new `File` does not take it from the old one.
  return new File([file], `pasted-${Date.now()}-${position}.${ending}`, { type: file.type });
}

function pasteFiles(event: ClipboardEvent, attachments: Attachments): void {
  const files = [...(event.clipboardData?.files ?? [])];
  // Pasted text carries no files, so it returns before `preventDefault` and lands in the text
  // field as usual.
  if (files.length === 0) return;
  event.preventDefault();
  // `map` passes the index as second argument, which `namePasted` uses as the position.
  attachments.upload(files.map(namePasted));
  toast(
    lang(`Pasted ${counted(files.length, 'file')} — uploading…`, `Mafaili ${files.length} yamebandikwa — yanapakiwa…`),
    'info',
  );
}

/**
 * Answers at once when there is nothing to lose, and otherwise with a promise that waits for the
 * user's choice.
 */
function mayDiscard({ text, attachments }: SheetDraft): boolean | Promise<boolean> {
  const { urls, thumbnail, pending } = attachments;
  // An upload still running counts as content, so no urls and one pending file already bring up
  // the question. Ticked accounts or a chosen time alone do not.
  if (!text.value.trim() && urls.value.length + pending.value === 0 && !thumbnail.value) return true;
  return vxConfirm(
    lang(
      'You have unsaved content. If you close now, it will not be published.',
      'Una maudhui ambayo hayajahifadhiwa. Ukifunga sasa, hayatachapishwa.',
    ),
    {
      danger: true,
      title: lang('Discard this post?', 'Tupa chapisho hili?'),
      okText: lang('Discard', 'Tupa'),
      cancelText: lang('Keep editing', 'Endelea kuhariri'),
    },
  );
}

function PostText({ text }: Pick<SheetDraft, 'text'>) {
  const hint = (
    <>
      {text.value.length} / 2,200 <OverXLimit text={text.value} />
    </>
  );
  return (
    <TextAreaField autoFocus id="smPublishText" rows={5} field={text} label={lang('Text', 'Maandishi')} hint={hint} />
  );
}

function Outcomes({ outcomes }: { outcomes: Outcome[] }) {
  // An outcome with a reason has failed; one without has gone through. Before the first submission
  // the list is empty and nothing is drawn.
  return outcomes.map(({ target, reason }) => (
    <Row key={target.connectionId} wrap={false} align="start">
      <ProviderIcon provider={target.provider} />
      <div>
        {connectionName(target)}{' '}
        <Badge tone={reason ? 'danger' : 'success'}>
          {reason ? lang('Failed', 'Limeshindwa') : lang('Done', 'Tayari')}
        </Badge>
        {reason && (
          <Text block size="small" tone="danger">
            {reason}
          </Text>
        )}
      </div>
    </Row>
  ));
}

function submitLabel({ outcomes, when }: SheetDraft): string {
  // Counts the failures of the last submission. None of three gives the usual label for the chosen
  // mode, one of three offers to retry the failed ones, and three of three a plain retry.
  const failed = outcomes.value.filter(({ reason }) => reason).length;
  if (failed === 0) return when.value === 'draft' ? lang('Save Draft', 'Hifadhi Rasimu') : lang('Publish', 'Chapisha');
  return failed < outcomes.value.length ? lang('Retry Failed', 'Rudia Zilizoshindwa') : WORDS.retry();
}

function PublishSheet({ sheet, close }: { sheet: SheetDraft; close: () => void }) {
  const { attachments, when } = sheet;
  const tikTok = useTikTok(sheet.targets.value, attachments.video.value, sheet.tikTokChoices);
  // TikTok's gate holds back publishing and scheduling, but not keeping a draft.
  const gate = when.value === 'draft' ? '' : tikTok.gate;
  const { running, run } = useSingleRun();
  // While the post is being sent the guard answers false without asking; afterwards `mayDiscard`
  // decides.
  useCloseGuard(() => !running && mayDiscard(sheet));

  // The sheet closes only when `submitSheet` gives a truthy answer. Otherwise it stays open with
  // the outcomes, and the button's label changes to a retry.
  const footer = (
    <>
      <CancelButton />
      <Button
        id="smPublishBtn"
        variant="primary"
        icon={Send}
        busy={running}
        disabled={attachments.pending.value > 0 || !!gate}
        title={gate}
        onClick={() => run(async () => (await submitSheet(sheet, tikTok)) && close())}
      >
        {submitLabel(sheet)}
      </Button>
    </>
  );
  // Pasting is caught on the element around all fields, so files can be pasted wherever the focus
  // is inside it. Only the account list waits for the connections; the text can be written
  // meanwhile.
  return (
    <Dialog id="smPublishOverlay" size="large" title={lang('Create Post', 'Unda Chapisho')} footer={footer}>
      {/* The sheet closes once all have it, so nothing more is taken in while it is being sent. */}
      <div inert={running} onPaste={(event) => pasteFiles(event, attachments)}>
        <Stack>
          <Loaded resource={connections()}>
            {() => <ChannelList accounts={sheet.accounts.value} ticked={sheet.ticked} />}
          </Loaded>
          <Outcomes outcomes={sheet.outcomes.value} />
          <PostText text={sheet.text} />
          <AttachmentsField attachments={attachments}>
            <Button size="small" icon={Images} onClick={() => void pickFromLibrary(attachments)}>
              {lang('From the library', 'Kutoka maktaba')}
            </Button>
          </AttachmentsField>
          <TikTokPanel tikTok={tikTok} title={sheet.text.value.trim()} />
          <RadioField<string>
            field={when}
            label={lang('When', 'Lini')}
            options={[
              { value: 'now', label: lang('Publish now', 'Chapisha sasa') },
              { value: 'schedule', label: lang('Schedule', 'Panga') },
              { value: 'draft', label: lang('Keep as a draft', 'Hifadhi kama rasimu') },
            ]}
          />
          {when.value === 'schedule' && (
            <DateTimeField
              id="smPublishScheduleDate"
              field={sheet.dateTime}
              label={lang('Date and time', 'Tarehe na saa')}
            />
          )}
        </Stack>
      </div>
    </Dialog>
  );
}

/** With a day, the sheet opens set to schedule for that morning. */
export async function openPublishSheet(day?: string): Promise<void> {
  const sheet = createSheetDraft();
  const { text, ticked, when, dateTime, tikTokChoices, attachments } = sheet;
  const { urls, thumbnail } = attachments;
  // Tells whether there is a post worth tying to a client: text other than spaces, or at least one
  // attachment.
  const client = keepClient(() => text.value.trim() !== '' || urls.value.length > 0);
  const parts = { text, ticked, when, dateTime, tikTokChoices, urls, thumbnail, client: client.part };
  // Awaited before the lines below, because restored values arriving later would overwrite the
  // given day.
  const { drop } = await keepSignals('social-sheet', parts).settled;
  // Needs the kept client, which is only there after the restoring has settled.
  client.resume();
  // A given day wins over the kept mode and time, while kept text and attachments remain. The day
  // 2030-05-02 becomes 2030-05-02T09:00.
  if (day) {
    when.value = 'schedule';
    dateTime.value = `${day}T09:00`;
  }
  await openDialog((close) => <PublishSheet sheet={sheet} close={close} />);
  // Reached only after the dialog has ended, when the post was sent or given up. Leaving the page
  // with the sheet open does not get here, so the kept draft is still there for the next opening.
  drop();
}
