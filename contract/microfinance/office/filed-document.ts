import { inOrder } from '#contract/in-order.ts';
/** The record that a file belongs to: a `client`, an `application`, a `guarantor` or a `collateral`. */
export interface FileOwner {
  entityType: string;
  entityId: string;
}

export interface NewDocument extends FileOwner {
  documentType: string;
  fileName: string;
  fileUrl: string;
  mimeType?: string;
  fileSizeBytes?: number;
  uploadedByUserId: string;
  status?: string;
  description?: string;
}

/** An entry of the documents register. */
export interface FiledDocument extends NewDocument {
  documentId: string;
  expiryDate?: string;
  verifiedByUserId?: string;
  rejectionReason?: string;
  createdAt?: string;
}

export interface MediaUpload {
  fileUrl: string;
  fileName?: string;
  contentType?: string;
  fileSize?: number;
}

export function newestFirst<Filed extends { createdAt?: string }>(documents: readonly Filed[]): Filed[] {
  return documents.toSorted((first, second) => inOrder(second.createdAt, first.createdAt));
}
