/*
 * Draws the folding panel where the advertiser writes a brief, attaches reference files and starts
 * the AI set-up. Chosen files are split by type: a PDF is sent off and comes back as notes, while
 * pictures and videos go to the media library, and both end as entries in the draft's `aiRefs`.
 * Those entries show as chips here, and `compose` later reads them from the draft. The uploads run
 * side by side and write to the same draft.
 */
import { useSignal } from '@preact/signals';
import { Paperclip, Sparkles } from 'lucide-preact';
import { ADS_MEDIA_ACCEPT, isVideo, mediaLabel } from '#contract/ads-manager/media.ts';
import { uploadWithProgress } from '#core/files/upload.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { adsScope } from '../../ads-data.ts';
import { friendlyError, generalError } from '../../frame/failures.ts';
import { ChipRow } from '../../frame/search-picker.tsx';
import { idsOf, sendMedia, tellOfUploads } from '../../media/media-library.ts';
import type { Attachment } from '../draft/draft.ts';
import { chooseMedia } from '../draft/slots.ts';
import type { Flow, OfFlow } from '../flow.ts';
import { OfferedLinks } from '../steps/links.tsx';
import { aiIsWorking, BRIEF_BOX_ID, compose } from './compose.ts';

/**
 * Counts documents, pictures and videos together.
 */
const MOST_ATTACHMENTS = 6;
const LARGEST_PDF = 25 * 1024 * 1024;
const PDF = 'application/pdf';

/**
 * Reads `flow.draft` at the moment of the call, not a copy taken before the upload. Two PDFs that
 * finish one after the other would otherwise each write a list without the other's entry.
 */
const addAttachments = (flow: Flow, added: Attachment[]) => flow.change({ aiRefs: [...flow.draft.aiRefs, ...added] });

/** Only the server's notes are kept of a PDF. */
async function attachPdf(flow: Flow, file: File) {
  // Checked before sending, so a file that is too large costs no upload. A file of exactly 25 ×
  // 1024 × 1024 bytes still passes.
  if (file.size > LARGEST_PDF) return { refused: lang('That PDF is over 25 MB', 'PDF hiyo inazidi MB 25') };
  const form = { file };
  const sent = await uploadWithProgress('POST /ads-manager/media/upload-reference', { query: adsScope(), form });
  if (!sent.ok) return { refused: friendlyError(sent) };
  const { name = file.name, notes } = sent.data;
  // A successful reply without notes counts as a refusal, so no document entry enters the draft
  // without text for `compose` to send.
  if (!notes) return { refused: generalError() };
  addAttachments(flow, [{ kind: 'document', name, notes }]);
  return {};
}

async function attachMedia(flow: Flow, files: File[]) {
  // A choice of PDFs alone arrives here as an empty list, and the empty report adds nothing.
  if (files.length === 0) return {};
  const { created: added, report } = await sendMedia(files);
  addAttachments(
    flow,
    added.map((media) => ({
      kind: isVideo(media) ? 'video' : 'image',
      name: mediaLabel(media),
      mediaId: media.mediaId,
    })),
  );
  // The first arrival also becomes the ad's own media, but only while the draft has none.
  if (flow.draft.mediaIds.length === 0) flow.change(chooseMedia(flow.draft, idsOf(added).slice(0, 1)));
  return report;
}

export function BriefBox({ flow, folded }: OfFlow & { folded?: boolean }) {
  // Disables the AI button during uploads, so `compose` does not start while references are still
  // on their way.
  const isAttaching = useSignal(false);
  const { draft, fields } = flow;

  async function attach(chosen: File[]) {
    // With four attached and five chosen, 6 - 4 = 2, so the first two files are taken.
    const files = chosen.slice(0, MOST_ATTACHMENTS - draft.aiRefs.length);
    if (files.length === 0) return toast(lang('Six attachments at most', 'Viambatisho sita tu'), 'error');
    const pdfs = files.filter(({ type }) => type === PDF);
    isAttaching.value = true;
    // A refusal is a returned value, not a throw, so one refused PDF does not keep the other
    // reports from being shown.
    const reports = await Promise.all([
      ...pdfs.map((file) => attachPdf(flow, file)),
      attachMedia(
        flow,
        files.filter(({ type }) => type !== PDF),
      ),
    ]);
    isAttaching.value = false;
    tellOfUploads(...reports);
  }

  return (
    <details class="ads-panel" open={!folded}>
      <summary>
        <strong>{lang('Let AI write and set it up', 'AI iandike na kuandaa')}</strong>
      </summary>
      <Stack gap="small">
        <TextAreaField
          id={BRIEF_BOX_ID}
          label={lang('What are you advertising?', 'Unatangaza nini?')}
          maxLength={2000}
          rows={2}
          field={fields.brief}
        />
        <OfferedLinks flow={flow} />
        <ChipRow items={draft.aiRefs} label={({ name }) => name} onChange={(aiRefs) => flow.change({ aiRefs })} />
        <Row>
          <Button
            icon={Sparkles}
            disabled={isAttaching.value}
            busyLabel={aiIsWorking(draft)}
            onClick={() => compose(flow)}
          >
            {lang('Set it up with AI', 'Andaa kwa AI')}
          </Button>
          <ChooseFiles multiple accept={`${ADS_MEDIA_ACCEPT},${PDF}`} onFiles={attach}>
            {(open) => (
              <Button variant="ghost" icon={Paperclip} busy={isAttaching.value} onClick={open}>
                {lang('Attach a picture, video or PDF', 'Ambatisha picha, video au PDF')}
              </Button>
            )}
          </ChooseFiles>
        </Row>
      </Stack>
    </details>
  );
}
