/*
 * Finds a client's stored identity pictures and sends the files chosen in the client form.
 * `saveAttachments` is the entry point after a save: it sends photo, front and back in turn, then
 * the contract, and turns failures into warning texts instead of failing the save. It needs the id
 * of a client who already exists, because the requests are addressed by it.
 */
import type { ClientPhotos } from '#contract/microfinance/clients/client-profile.ts';
import { type FiledDocument, newestFirst } from '#contract/microfinance/office/filed-document.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { workSectionOf } from '#features/microfinance/kyc/kyc-values.ts';
import { uploadError } from '../files/uploads.ts';
import { lendingData } from '../lending-data.ts';
import { type ChosenPicture, type ClientValues } from './client-values.ts';
import { pictureLabels } from './picture-slot.tsx';

export type Side = 'front' | 'back';

/**
 * Sorting newest first makes a replaced side show its latest upload. A document matches `front` by
 * a description containing `(front)` or a file address containing `-front.`, so either mark is
 * enough.
 */
export function identitySide(photos: ClientPhotos | undefined, side: Side): FiledDocument | undefined {
  return newestFirst(photos?.idDocuments ?? []).find(
    ({ description, fileUrl }) => description?.includes(`(${side})`) || fileUrl.includes(`-${side}.`),
  );
}

export function uploadClientPhoto(clientId: string, file: File) {
  return lendingData.call('POST /mf/clients/:clientId/photo', { bare: true, params: { clientId }, form: { file } });
}

export function uploadIdentitySide(clientId: string, file: File, side: Side) {
  const form = { file, side, documentType: 'national_id' } as const;
  return lendingData.call('POST /mf/clients/:clientId/id-documents', { bare: true, params: { clientId }, form });
}

interface Saved {
  clientId: string;
  editReason?: string | undefined;
}

/**
 * Writes one address onto the client record. `editReason` is carried along when an existing client
 * is edited and is undefined for a new one.
 */
function linkFile({ clientId, editReason }: Saved, link: { photoUrl: string } | { employmentContractUrl: string }) {
  return lendingData.call('PUT /mf/clients/:clientId', {
    bare: true,
    params: { clientId },
    body: { ...link, editReason },
  });
}

/**
 * A camera photo has no file to upload, so its data URL itself is stored as `photoUrl`.
 */
function savePhoto(saved: Saved, { file, dataUrl }: ChosenPicture): Promise<Result> {
  return file ? uploadClientPhoto(saved.clientId, file) : linkFile(saved, { photoUrl: dataUrl });
}

/** Answers a warning when the contract is not on file. */
async function saveContract(saved: Saved, file: File): Promise<string | undefined> {
  const form = { file, documentType: 'employment_contract', side: 'contract' } as const;
  const params = { clientId: saved.clientId };
  const upload = await lendingData.call('POST /mf/clients/:clientId/id-documents', { bare: true, params, form });
  // A refusal by the server is reported with its detail. A network failure falls through to the
  // general warning below.
  if (!upload.ok && !isNetworkFailure(upload)) {
    const detail = failureText(upload, `http ${upload.status}`);
    return lang(`Warning: contract upload failed (${detail})`, `Onyo: mkataba haujapakiwa (${detail})`);
  }
  const employmentContractUrl = upload.ok && (upload.data.fileUrl || upload.data.documentUrl);
  // The upload and the link on the client record are separate requests. When there is no address
  // to link, the upload's own result decides whether a warning is given.
  const linked = employmentContractUrl ? await linkFile(saved, { employmentContractUrl }) : upload;
  if (linked.ok) return undefined;
  return lang(
    'Warning: contract did not upload, but client was saved.',
    'Onyo: mkataba haujapakiwa, lakini mteja amehifadhiwa.',
  );
}

/** Sends the form's files one by one. The client is stored by now, so each failure is only a warning. */
export async function saveAttachments(saved: Saved, values: ClientValues): Promise<string[]> {
  const { photo, idFront, idBack } = values;
  // Each `await` finishes before the next property is evaluated, so the uploads do not overlap. A
  // picture that was not chosen leaves an empty value and sends nothing.
  const uploads = {
    photo: photo && (await savePhoto(saved, photo)),
    front: idFront?.file && (await uploadIdentitySide(saved.clientId, idFront.file, 'front')),
    back: idBack?.file && (await uploadIdentitySide(saved.clientId, idBack.file, 'back')),
  };
  const warnings = (['photo', 'front', 'back'] as const).flatMap((picture) => {
    const result = uploads[picture];
    return result && !result.ok ? [uploadError(result, pictureLabels[picture]())] : [];
  });

  // A contract picked before the status was switched away from an employer stays in the form's
  // values, but is not sent.
  const [contract] = workSectionOf(values.employmentStatus) === 'employer' ? values.contract : [];
  const contractWarning = contract && (await saveContract(saved, contract));
  return contractWarning ? [...warnings, contractWarning] : warnings;
}
