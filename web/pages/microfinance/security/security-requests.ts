/*
 * Creates guarantors and collateral on the server and uploads the files that belong to them. The
 * two work in opposite order: a guarantor is created first and its files are filed under the new
 * id, while collateral files are uploaded first so that the item can be created with their
 * addresses. In both, a file that fails is collected by name and does not stop the rest.
 */
import type { CollateralInput, GuarantorInput } from '#contract/microfinance/applications/application-requests.ts';
import { type Failure, mapResult, type Result } from '#core/requests/request.ts';
import { fileDocument, type Upload, uploadAndFile, uploadMedia } from '../files/uploads.ts';
import { lendingData } from '../lending-data.ts';

/** A record's fields, with the files that go with them. */
export interface WithFiles<Body> {
  body: Body;
  files: File[];
}

export type LostFile = Failure & { fileName: string };

/** A stored record's outcome is the failures of its files, which never undo it. */
export type Stored = Promise<Result<LostFile[]>>;

/**
 * The key that is present tells which kind of holder it is, and addCollateral also spreads it
 * straight into the request body.
 */
export type CollateralHolder = { applicationId: string } | { clientId: string };

export async function fileForGuarantor(guarantorId: string, files: File[]): Promise<LostFile[]> {
  const filing = {
    entityType: 'guarantor',
    entityId: guarantorId,
    documentType: 'guarantor_agreement',
    description: 'Guarantor supporting document',
  };
  const failures: LostFile[] = [];
  // Files go up one after another, so the failures keep the order in which the files were chosen.
  for (const file of files) {
    const filed = await uploadAndFile(file, filing);
    if (!filed.ok) failures.push({ ...filed, fileName: file.name });
  }
  return failures;
}

export async function addGuarantor(applicationId: string, { body, files }: WithFiles<GuarantorInput>): Stored {
  const added = await lendingData.call('POST /mf/guarantors', { body: { ...body, applicationId, status: 'pending' } });
  // The created guarantor in the answer is replaced by the list of lost files, so callers never
  // see the new id.
  return added.ok ? { ...added, data: await fileForGuarantor(added.data.guarantorId, files) } : added;
}

/**
 * Only uploads, without filing in the register, because for new collateral there is no record to
 * file under yet.
 */
export async function uploadEach(files: File[], entityType: string, entityId: string) {
  const uploads: Upload[] = [];
  const failures: LostFile[] = [];
  for (const file of files) {
    const upload = await uploadMedia(file, { entityType, entityId });
    if (upload.ok) uploads.push(upload.data);
    else failures.push({ ...upload, fileName: file.name });
  }
  return { uploads, failures, photoUrls: uploads.map(({ fileUrl }) => fileUrl) };
}

/** The files go first, under the holder's id, since the item is created with their addresses. */
export async function addCollateral(holder: CollateralHolder, { body, files }: WithFiles<CollateralInput>): Stored {
  const { uploads, failures, photoUrls } =
    'applicationId' in holder
      ? await uploadEach(files, 'collateral', holder.applicationId)
      : await uploadEach(files, 'client', holder.clientId);
  // The photoUrls key is left out when no upload succeeded, so no empty list is sent.
  const added = await lendingData.call('POST /mf/collateral', {
    body: { ...body, ...holder, status: 'pending_valuation', ...(photoUrls.length > 0 && { photoUrls }) },
  });
  if (!added.ok) return added;

  // A failure here loses nothing: the item already holds the address.
  for (const upload of uploads) {
    // The type is chosen per file: image/png is filed as collateral_photo and application/pdf as
    // other.
    await fileDocument(upload, {
      entityType: 'collateral',
      entityId: added.data.collateralId,
      documentType: upload.mimeType.startsWith('image/') ? 'collateral_photo' : 'other',
      description: 'Collateral supporting document',
    });
  }
  // Lists upload failures alone; the outcome of filing is not part of it.
  return mapResult(added, () => failures);
}
