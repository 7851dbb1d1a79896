/*
 * Lists the attachments of a project and adds new ones. A chosen file passes a size check, is read
 * into a data URL and then waits in a small form for a name and an optional place; only submitting
 * that form sends it. The place can be typed or taken from the device, and both ways end in the
 * same two text fields. These use the coordinate rules of the project location module.
 */
import { LocateFixed } from 'lucide-preact';
import type { ProjectAttachment } from '#contract/farming/labour/projects.ts';
import { pinOf, pointText } from '#contract/farming/map/coordinates.ts';
import { positionProblem, readPosition } from '#core/device-position.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { AttachmentList } from '#widgets/attachment-list.tsx';
import { addAction } from '../../manage/actions.ts';
import { locationFailed } from '../../map/boundary/device-gps.ts';
import { mayKeepRecords } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { FAILED } from '../labour-terms.ts';
import { locationProblem, pointOf, typedPoint } from './project-location.tsx';
import { PROJECT_WORDS } from './project-terms.ts';

/**
 * The small part of the form that capturePlace needs. It reads values again after waiting, so they
 * have to be the form's current values and not a copy made when the button was pressed.
 */
interface PlaceForm {
  readonly values: { lat: string; lng: string };
  set: (place: { lat: string; lng: string }) => void;
}

/** One reading, taken as it comes, unless coordinates were typed meanwhile. */
async function capturePlace(form: PlaceForm): Promise<void> {
  if (!navigator.geolocation) return toast(lang('Geolocation not available', 'Huduma ya mahali haipatikani'), 'error');
  // Remembers the texts from before the wait, to compare them with the form once the reading is
  // there.
  const { lat, lng } = form.values;
  const reading = await readPosition();
  // Stands before the error check, so a failed reading also stays silent once the user has typed
  // coordinates.
  if (form.values.lat !== lat || form.values.lng !== lng) return;
  // Tells the two outcomes apart: a geolocation error carries a code, a position carries coords.
  if ('code' in reading) return toast(locationFailed(positionProblem(reading)), 'error');
  form.set(typedPoint({ lat: reading.coords.latitude, lng: reading.coords.longitude }));
  toast(lang('GPS captured', 'GPS imechukuliwa'));
}

/**
 * Each step that fails ends with a toast and no form, so an open form means that the file has been
 * read completely.
 */
async function attach(projectId: string, file: File): Promise<unknown> {
  // Checked before reading, so an oversized file is not first loaded into memory. A file of
  // exactly the limit still passes.
  if (file.size > 8 * MEGABYTE)
    return toast(lang('File too large (max 8MB)', 'Faili ni kubwa mno (isizidi MB 8)'), 'error');
  const dataUrl = await readDataUrl(file);
  if (!dataUrl) return toast(lang('The file could not be read.', 'Faili halisomeki.'), 'error');
  // Fixed before the form opens; only name and place can still change. The browser reports an
  // unknown file type as an empty string, which is why || supplies the general type here and ??
  // would not.
  const sent = { projectId, dataUrl, fileName: file.name, mimeType: file.type || 'application/octet-stream' };
  // The name starts as the file name without its last extension: "plot.north.jpg" becomes
  // "plot.north". A name without a dot stays as it is.
  return openFormDialog({
    title: lang('Attachment', 'Kiambatisho'),
    description: `${file.name} · ${Math.round(file.size / 1024)} KB`,
    initial: { name: file.name.replace(/\.[^.]*$/, ''), lat: '', lng: '' },
    body: (form) => (
      <>
        {file.type.startsWith('image/') && (
          <Row>
            <img src={dataUrl} alt="" style={{ maxHeight: '180px', maxWidth: '100%' }} />
          </Row>
        )}
        <TextField label={WORDS.name()} required wide field={form.fields.name} />
        <TextField label={PROJECT_WORDS.latitude()} field={form.fields.lat} />
        <TextField label={PROJECT_WORDS.longitude()} field={form.fields.lng} />
        <Row>
          <Button size="small" icon={LocateFixed} onClick={() => capturePlace(form)}>
            {lang('Use my location', 'Tumia nilipo')}
          </Button>
        </Row>
      </>
    ),
    validate: locationProblem,
    // Validation lets blank coordinates through, and then gpsLat and gpsLng are both undefined.
    submit(values) {
      const point = pointOf(values);
      return manageData.call('POST /contract-farming/attachments', {
        body: { ...sent, name: values.name.trim(), gpsLat: point?.lat, gpsLng: point?.lng },
      });
    },
    failure: FAILED.save(),
    success: lang('Attached', 'Imeambatishwa'),
  });
}

/**
 * Takes the first file of a choice and does nothing when there is none. Reading and deleting go
 * through the attachment's own id; the project id is needed only for adding. The delete handler is
 * passed only if mayKeepRecords allows it.
 */
export function ProjectFiles({ projectId, source }: { projectId: string; source: Loadable<ProjectAttachment[]> }) {
  return (
    <>
      <ChooseFiles onFiles={([file]) => file && attach(projectId, file)}>
        {(choose) => <ActionButtons actions={[addAction(lang('Attach file', 'Ambatisha faili'), choose)]} />}
      </ChooseFiles>
      <AttachmentList<ProjectAttachment>
        source={source}
        describe={({ attachmentId, name, fileName, size, ...taken }) => {
          // The rest object still holds the attachment's coordinates, from which pinOf makes a
          // point. Without one, the detail line has no text to show.
          const point = pinOf(taken);
          return { key: attachmentId, name, fileName, size, detail: point && pointText(point) };
        }}
        read={(params) =>
          manageData.call('GET /contract-farming/attachments/:attachmentId/file', { params, as: 'file' })
        }
        remove={
          mayKeepRecords() &&
          ((params) => manageData.call('DELETE /contract-farming/attachments/:attachmentId', { params }))
        }
        words={{
          question: () => lang('Delete this attachment?', 'Futa kiambatisho hiki?'),
          deleted: lang('Deleted', 'Kimefutwa'),
        }}
      />
    </>
  );
}
