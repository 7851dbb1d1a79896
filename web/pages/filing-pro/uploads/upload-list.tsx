/*
 * Draws the page of uploaded documents: a drop zone, a storage meter and a searchable table. The
 * table and the meter read different parts of the same `store` reply. Files arrive through the
 * zone or by a drop elsewhere on the page, and both ways lead to `uploadFiles`. While that runs,
 * the `uploading` signal disables the zone's input, makes page drops do nothing and brings up a
 * second progress bar.
 */
import { useEffect } from 'preact/hooks';
import { fileExtension } from '#contract/files/file-name.ts';
import { UPLOAD_EXTENSIONS, type UploadedDocument, uploadName } from '#contract/filing-pro/uploaded-document.ts';
import { formatFileSize, MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { FILING_WORDS } from '../words.ts';
import {
  deleteUpload,
  downloadUpload,
  renameUpload,
  storageUse,
  store,
  uploadFiles,
  uploading,
  viewUpload,
} from './upload-actions.ts';

/**
 * The table needs a plain list, while the reply wraps it together with the storage figures. A
 * reply without `docs` counts as an empty list.
 */
const uploads = partOf(store, ({ docs = [] }) => docs);
/**
 * Keys are in capitals because `typeLook` looks them up by the upper-cased extension. A type
 * without an entry, such as CSV, gets a badge with no tone of its own.
 */
const TYPE_TONES: Record<string, Tone> = { PDF: 'danger', DOC: 'info', DOCX: 'info', XLS: 'success', XLSX: 'success' };

function typeLook({ fileName }: UploadedDocument) {
  const label = fileExtension(fileName).toUpperCase();
  return { label, tone: TYPE_TONES[label] };
}

/**
 * Both bounds are exclusive. With a limit of 500 MB, 400 MB is a share of 0.8 and still a warning,
 * and 300 MB is 0.6 and still a success.
 */
function usageTone(share: number): Tone {
  if (share > 0.8) return 'danger';
  return share > 0.6 ? 'warning' : 'success';
}

function Storage() {
  // The bar's value is capped at the limit so that it cannot run past its end, while the tone and
  // the text use the real figures.
  const { usage, limit } = storageUse();
  const sizes = `${(usage / MEGABYTE).toFixed(1)} MB / ${Math.round(limit / MEGABYTE)} MB`;
  // `sent` counts finished files, so the text adds one: during the first of three the bar stands
  // at 0 and the text reads "1/3".
  const run = uploading.value;
  return (
    <Card>
      <Stack gap="small">
        <Progress
          label={lang('Storage', 'Nafasi')}
          value={Math.min(usage, limit)}
          max={limit}
          tone={usageTone(usage / limit)}
          detail={lang(`${sizes} used`, `${sizes} zimetumika`)}
        />
        {run && (
          <Progress
            label={lang('Uploading', 'Inapakia')}
            value={run.sent}
            max={run.total}
            detail={`${run.sent + 1}/${run.total}: ${run.name}`}
          />
        )}
      </Stack>
    </Card>
  );
}

/** Files may be dropped anywhere on the page, not only on the zone. */
function useDropAnywhere() {
  useEffect(() => {
    // Browsers refuse a drop unless `dragover` is cancelled, so without this the `drop` listener
    // would not be called.
    const allow = (event: DragEvent) => event.preventDefault();
    function take(event: DragEvent) {
      // The event reaches the document last. If an element further in has already taken the drop,
      // handling it here too would upload the files twice.
      if (event.defaultPrevented) return;
      // Cancelled even while an upload is running, since the browser would otherwise leave the
      // page to open the dropped file.
      event.preventDefault();
      // The signal is read at the moment of the drop, so the effect can be set up once and still
      // see the current state. A drop without files passes an empty list, for which `uploadFiles`
      // does nothing.
      if (!uploading.value) void uploadFiles([...(event.dataTransfer?.files ?? [])]);
    }
    document.addEventListener('dragover', allow);
    document.addEventListener('drop', take);
    // Removal works only with the same function objects that were added. Without it the listeners
    // would outlive the page and go on uploading files dropped elsewhere.
    return () => {
      document.removeEventListener('dragover', allow);
      document.removeEventListener('drop', take);
    };
  }, []);
}

export function View() {
  useFresh(store);
  useDropAnywhere();
  // The storage card waits for `store.data`; before that, `storageUse` could only give 0 used of
  // the default limit.
  return (
    <Screen id="tab-uploaded-docs" title={FILING_WORDS.uploads()}>
      <Grid>
        <DropZone
          multiple
          input={{ id: 'ud-file-input', disabled: uploading.value !== undefined }}
          accept={UPLOAD_EXTENSIONS.map((extension) => `.${extension}`).join(',')}
          note={lang('PDF, Word, Excel or CSV, up to 25 MB each', 'PDF, Word, Excel au CSV, hadi MB 25 kila moja')}
          onFiles={(files) => void uploadFiles(files)}
        />
        {store.data && <Storage />}
      </Grid>
      <RecordList<UploadedDocument>
        source={uploads}
        rowKey={(upload) => upload.docId}
        searchText={(upload) => [upload.displayName, upload.fileName]}
        noMatch={lang('No documents match your search', 'Hakuna hati zinazolingana na utafutaji wako')}
        empty={
          <EmptyState title={lang('No documents uploaded yet', 'Bado hakuna hati zilizopakiwa')}>
            {lang(
              'Upload your business registration docs, licences, and certificates',
              'Pakia hati za usajili wa biashara, leseni na vyeti vyako',
            )}
          </EmptyState>
        }
        columns={[
          textColumn(WORDS.name(), uploadName, { strong: true }),
          badgeColumn(WORDS.type(), typeLook),
          numberColumn(lang('Size', 'Ukubwa'), (upload) => upload.fileSizeBytes, { format: formatFileSize }),
          dateColumn(lang('Uploaded', 'Ilipakiwa'), (upload) => upload.createdAt),
          textColumn(lang('Uploaded By', 'Aliyepakia'), (upload) => upload.uploadedByName),
        ]}
        onRowClick={(upload) => renameUpload(upload)}
        rowHint={lang('Click to rename', 'Bonyeza kubadilisha jina')}
        rowActions={(upload) => [
          { label: WORDS.view(), run: () => viewUpload(upload) },
          { label: WORDS.download(), run: () => downloadUpload(upload) },
          { label: lang('Rename', 'Badilisha jina'), run: () => renameUpload(upload) },
          { label: WORDS.delete(), danger: true, run: () => deleteUpload(upload) },
        ]}
      />
    </Screen>
  );
}
