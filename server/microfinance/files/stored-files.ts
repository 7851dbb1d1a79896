/*
 * Records who owns a stored file or a filed document, and settles from that owner who may open it.
 * The owner's type and id lead to an application or a client, and the branch scope of that holder
 * gives the answer. Callers check the owner first, as with requireOwner, and then hand the bytes
 * to keepFile, which checks the size but not the owner.
 */
import type { FiledDocument, FileOwner, MediaUpload } from '#contract/microfinance/office/filed-document.ts';
import { isInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { type FileContent, storeFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { applications, clients, collateral, guarantors } from '../records.ts';

/**
 * Counted in units of 1,024 times 1,024 bytes, so a file of exactly 15,728,640 bytes still passes.
 */
const MOST_MEGABYTES = 15;

/** Whose each stored file is, which decides who may open it. */
export const mediaFiles = defineCollection<FileOwner & { fileName: string }, 'fileName'>({
  name: 'mf-media',
  module: 'microfinance',
  noun: 'file',
  idField: 'fileName',
});

export const documents = defineCollection<FiledDocument, 'documentId'>({
  name: 'mf-documents',
  module: 'microfinance',
  noun: 'document',
  idField: 'documentId',
  indexes: ['entityId'],
});

/** Security has no branch of its own: it is open to whoever may see its application, or else its client. */
export function isSecurityInScope(context: MemberContext, of: { applicationId?: string; clientId?: string }): boolean {
  const { applicationId = '', clientId } = of;
  // The first one found decides: if the application is out of scope, the client is not tried. The
  // trash is searched too, so that the security of a trashed application can still be traced to
  // its branch.
  const holder =
    applications.find(context, applicationId) ??
    applications.findInTrash(context, applicationId) ??
    clients.find(context, clientId);
  // With no holder found, the answer is no.
  return holder !== undefined && isInScope(context.member, holder);
}

const OWNERS = ['client', 'guarantor', 'application'] as const;

export function isOwnerInScope(context: MemberContext, { entityType, entityId }: FileOwner): boolean {
  switch (entityType) {
    case 'client':
      return isSecurityInScope(context, { clientId: entityId });
    case 'guarantor':
      return isSecurityInScope(context, guarantors.find(context, entityId) ?? {});
    // An application's own files come here too: once no collateral is found under the id, it is
    // taken as the application's.
    default:
      // Collateral that is not stored yet files its photos under its application's id.
      return isSecurityInScope(context, collateral.find(context, entityId) ?? { applicationId: entityId });
  }
}

/**
 * A type that is not in OWNERS is refused as 'collateral', in line with the default case above.
 */
export function requireOwner(context: MemberContext, owner: FileOwner): void {
  if (!isOwnerInScope(context, owner))
    refuseAsMissing(OWNERS.find((kind) => kind === owner.entityType) ?? 'collateral');
}

/** The caller has checked that the owner is open to whoever asks. */
export function keepFile(context: TenantContext, owner: FileOwner, file: FileContent): Required<MediaUpload> {
  if (file.bytes.length > MOST_MEGABYTES * 1024 * 1024) {
    refuse(413, 'file_too_large', [
      `A file can be at most ${MOST_MEGABYTES} MB.`,
      `Faili linaweza kuwa na MB ${MOST_MEGABYTES} au chini.`,
    ]);
  }
  const { fileName, originalName, type, size } = storeFile(context, file);
  // The route that serves files looks up this row to learn the owner, so it has to be written with
  // the file.
  mediaFiles.insert(context, { ...owner, fileName });
  // The URL carries the stored name, while fileName gives back the one the file was uploaded
  // under.
  return { fileUrl: `/api/mf/media/${fileName}`, fileName: originalName, contentType: type, fileSize: size };
}

export function keepClientPhoto(context: TenantContext, clientId: string, file: FileContent): string {
  const { fileUrl, contentType } = keepFile(context, { entityType: 'client', entityId: clientId }, file);
  if (!contentType.startsWith('image/'))
    refuse(415, 'unsupported_file_type', ['The photo must be a picture.', 'Picha lazima iwe faili la picha.']);
  return fileUrl;
}
