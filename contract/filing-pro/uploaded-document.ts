/**
 * Gives the file extensions and size limits for uploads, 25 MiB and 500 MiB, with the record of an
 * uploaded file.
 */
export const UPLOAD_EXTENSIONS = ['pdf', 'doc', 'docx', 'xls', 'xlsx', 'csv'];
export const MOST_UPLOAD_BYTES = 25 * 1024 * 1024;
export const MOST_STORED_BYTES = 500 * 1024 * 1024;

export interface UploadedDocument {
  docId: string;
  fileName: string;
  displayName?: string;
  fileSizeBytes: number;
  contentType?: string;
  uploadedByName?: string;
  createdAt: string;
}

/**
 * An empty display name also falls back to the file's name.
 */
export const uploadName = (upload: UploadedDocument) => upload.displayName || upload.fileName;
