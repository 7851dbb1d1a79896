import { now } from '#contract/clock.ts';
import type { DataOwner } from '#contract/company/module-keys.ts';
import type { TableName } from '#contract/record-names.ts';
import type { TenantContext } from './context.ts';
import { type FileContent, removeFile, storeFile } from './files.ts';
import { refuse } from './refuse.ts';
import { defineCollection, refuseAsMissing } from './store/collection.ts';

const MEGABYTE = 1024 * 1024;

export interface Attachment {
  /** The generated name under which the bytes are kept. It also serves as the attachment's id. */
  storedName: string;
  /** The record that the file hangs on. */
  ownerId: string;
  fileName: string;
  contentType: string;
  size: number;
  uploadedAt: string;
}

interface AttachmentOptions {
  /** Of the collection, as `accounting-attachments`. */
  name: TableName;
  module: DataOwner;
  maxMegabytes: number;
}

/** The files that hang on one kind of record. Whether the caller may reach the owner is for the route to check. */
export function defineAttachments({ name, module, maxMegabytes }: AttachmentOptions) {
  const records = defineCollection<Attachment, 'storedName'>({
    name,
    module,
    noun: 'attachment',
    idField: 'storedName',
    indexes: ['ownerId'],
  });

  const list = (context: TenantContext, ownerId: string) => records.list(context, { ownerId });

  /** By its id or its name, and only among this owner's files. */
  function get(context: TenantContext, ownerId: string, key: string): Attachment {
    const found = list(context, ownerId).find(({ storedName, fileName }) => key === storedName || key === fileName);
    return found ?? refuseAsMissing('attachment');
  }

  /** A second receipt.pdf becomes receipt (2).pdf. */
  function freeName(context: TenantContext, ownerId: string, wanted: string, copy = 1): string {
    const fileName = copy === 1 ? wanted : wanted.replace(/(\.[^.]*)?$/, ` (${copy})$1`);
    return records.findBy(context, { ownerId, fileName }) ? freeName(context, ownerId, wanted, copy + 1) : fileName;
  }

  function add(context: TenantContext, ownerId: string, file: FileContent): Attachment {
    if (file.bytes.length > maxMegabytes * MEGABYTE)
      refuse(413, 'file_too_large', [
        `File too large (max ${maxMegabytes} MB).`,
        `Faili ni kubwa mno (isizidi MB ${maxMegabytes}).`,
      ]);
    const { fileName: storedName, type: contentType, size } = storeFile(context, file);
    const fileName = freeName(context, ownerId, file.name);
    return records.insert(context, {
      storedName,
      ownerId,
      fileName,
      contentType,
      size,
      uploadedAt: now().toISOString(),
    });
  }

  function remove(context: TenantContext, { storedName }: Attachment): void {
    removeFile(context, storedName);
    records.remove(context, storedName);
  }

  function removeAll(context: TenantContext, ownerId: string): void {
    for (const attachment of list(context, ownerId)) remove(context, attachment);
  }

  return { list, get, add, remove, removeAll };
}
