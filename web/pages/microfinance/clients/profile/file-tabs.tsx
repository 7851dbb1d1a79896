/*
 * Shows a client's pictures and documents in two tabs and uploads new ones. Both tabs read the
 * same photos resource, and uploads from either go through one helper that announces the start and
 * then reports the outcome. The documents tab merges files from the photos response, the client
 * record and the profile's document list, keeps one entry per address, and groups the result into
 * titled cards. Upload controls depend on the manage_clients permission, while viewing does not.
 */
import type { ClientPhotos, FullProfile, ProfileDocument } from '#contract/microfinance/clients/client-profile.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { asWords, statusLook } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { mfCan } from '../../access.ts';
import { openStoredFile, Thumbnail } from '../../files/stored-file.tsx';
import { uploadAndFile, uploadError } from '../../files/uploads.ts';
import { lendingData } from '../../lending-data.ts';
import { identitySide, type Side, uploadClientPhoto, uploadIdentitySide } from '../client-files.ts';
import { pictureLabels, PictureSlot } from '../picture-slot.tsx';

/**
 * A hook, so it has to be called while a component renders, and in the same order each time.
 */
const usePhotos = (clientId: string) =>
  lendingData.useResource('GET /mf/clients/:clientId/photos', { bare: true, params: { clientId } });

/**
 * The request comes as a function so that nothing is sent until the progress toast is up. Passing
 * a promise that had already started would reverse that order.
 */
function upload(progress: string, request: () => Promise<Result>, success: string) {
  toast(progress, 'info');
  return runRequest({ request, success, failure: uploadError });
}

export function PhotosTab({ client: { clientId, photoUrl } }: FullProfile) {
  // Turns a refusal into undefined, so that the && below gives each slot either a handler or
  // undefined, and not false.
  const mayUpload = mfCan('manage_clients') || undefined;
  const sendPhoto = (file: File) =>
    upload(
      lang('Uploading photo...', 'Inapakia picha...'),
      () => uploadClientPhoto(clientId, file),
      lang('Photo uploaded!', 'Picha imepakiwa!'),
    );
  // Takes the side first and returns the file handler, so the front and back slots share this code
  // but each upload carries its own side.
  const sendSide = (side: Side) => (file: File) =>
    upload(
      lang('Uploading ID document...', 'Inapakia kitambulisho...'),
      () => uploadIdentitySide(clientId, file, side),
      lang('ID document uploaded!', 'Kitambulisho kimepakiwa!'),
    );

  // The profile photo prefers the address from the photos response and falls back to the one on
  // the client, also when the first is an empty string.
  return (
    <Loaded resource={usePhotos(clientId)}>
      {(photos) => (
        <Row gap="large" align="start">
          <PictureSlot
            label={pictureLabels.photo()}
            url={photos.profilePhoto || photoUrl}
            onFile={mayUpload && sendPhoto}
          />
          {(['front', 'back'] as const).map((side) => (
            <PictureSlot
              label={pictureLabels[side]()}
              url={identitySide(photos, side)?.fileUrl}
              onFile={mayUpload && sendSide(side)}
            />
          ))}
        </Row>
      )}
    </Loaded>
  );
}

/**
 * The keys must match the section codes used in gatherDocuments. The order on screen is set there,
 * not by the order here.
 */
const sections = vocabulary({
  id_document: ['ID Documents', 'Vitambulisho'],
  profile: ['Profile Photo', 'Picha ya Pasipoti'],
  employment: ['Employment Contract', 'Mkataba wa Ajira'],
  general: ['Uploaded Documents', 'Nyaraka Zilizopakiwa'],
  other: ['Other Files', 'Faili Nyingine'],
});

/**
 * Everything is optional because some entries are made up from nothing more than an address.
 */
type Source = Partial<ProfileDocument>;
/**
 * What gatherDocuments guarantees: a section and a non-empty address, on which the row's key,
 * thumbnail and opening depend.
 */
type Listed = Source & { section: string; fileUrl: string };

/** Each file once, under the first section that holds it. */
function gatherDocuments({ client, documents = [] }: FullProfile, photos: ClientPhotos): Listed[] {
  // Null becomes undefined, the only empty value that fits the optional fileUrl of a Source.
  const contractUrl = client.employmentContractUrl ?? undefined;
  // The order is the rule of precedence. A contract that is also in documents is claimed by
  // employment, with its full details, and then skipped under general. If documents does not hold
  // it, an entry with just its address stands in. The catch-all list comes last, so it adds only
  // what no earlier section had.
  const sources: [string, Source[] | undefined][] = [
    ['id_document', photos.idDocuments],
    ['profile', [{ fileUrl: photos.profilePhoto ?? client.photoUrl ?? undefined, fileName: pictureLabels.photo() }]],
    ['employment', [documents.find(({ fileUrl }) => fileUrl === contractUrl) ?? { fileUrl: contractUrl }]],
    ['general', documents],
    ['other', photos.allDocuments],
  ];
  // A Map keeps the order of insertion, so files come out in section order without a sort.
  const byAddress = new Map<string, Listed>();
  for (const [section, listed = []] of sources) {
    for (const source of listed) {
      // The address may be under either name; it is stored as fileUrl from here on.
      const fileUrl = source.fileUrl || source.url;
      // Entries without an address are left out, such as the profile photo of a client who has
      // none. The first section to claim an address keeps it.
      if (fileUrl && !byAddress.has(fileUrl)) byAddress.set(fileUrl, { ...source, fileUrl, section });
    }
  }
  return [...byAddress.values()];
}

function DocumentItem({ fileUrl, documentType, mimeType, status, section, ...filed }: Listed) {
  // Falls through to the first name that is not empty. A file with only the address
  // "files/scan.pdf" is called "scan.pdf"; if the address ends in a slash, the last part is empty
  // and the name is "file".
  const name = filed.fileName || filed.title || documentType || fileUrl.split('/').pop() || 'file';
  // Worked out even when there is no status, but drawn only when there is one.
  const badge = statusLook(status);
  return (
    <Item
      leading={<Thumbnail url={fileUrl} name={name} mimeType={mimeType} />}
      title={name}
      detail={dotted(asWords(documentType ?? section), formatCalendarDate(filed.uploadedAt || filed.createdAt))}
      trailing={status && <Badge tone={badge.tone}>{badge.label}</Badge>}
      onClick={() => openStoredFile(fileUrl, name)}
    />
  );
}

export function DocumentsTab(profile: FullProfile) {
  const { clientId } = profile.client;
  // Files the upload against this client under the document type other, whatever the file is.
  const send = (file: File) =>
    upload(
      lang('Uploading...', 'Inapakia...'),
      () => uploadAndFile(file, { entityType: 'client', entityId: clientId, documentType: 'other' }),
      lang('Document uploaded', 'Hati imepakiwa'),
    );

  // Only the first chosen file is sent, and an empty choice sends nothing.
  return (
    <>
      {mfCan('manage_clients') && (
        <Row justify="end">
          <ChooseFiles onFiles={([file]) => file && send(file)}>
            {(open) => (
              <Button size="small" onClick={open}>
                {lang('+ Upload Document', '+ Pakia Hati')}
              </Button>
            )}
          </ChooseFiles>
        </Row>
      )}
      <Loaded resource={usePhotos(clientId)}>
        {(photos) => {
          // Groups appear in the order their first file was met, which follows the precedence in
          // gatherDocuments. Spreading the Map gives pairs of section and files to draw.
          const grouped = [...Map.groupBy(gatherDocuments(profile, photos), ({ section }) => section)];
          // A section without files never becomes a group, so zero groups means that no source had
          // a file with an address.
          if (grouped.length === 0) return <EmptyState>{lang('No documents yet.', 'Bado hakuna nyaraka.')}</EmptyState>;
          return grouped.map(([section, listed]) => (
            <Card key={section} title={sections.label(section)}>
              <ItemList>
                {listed.map((document) => (
                  <DocumentItem key={document.fileUrl} {...document} />
                ))}
              </ItemList>
            </Card>
          ));
        }}
      </Loaded>
    </>
  );
}
