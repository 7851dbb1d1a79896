/** What the server adds to every record that it stores. */
export interface Stamps {
  tenantId: string;
  createdAt: string;
  updatedAt: string;
  createdByUserId?: string;
  /** Set while the record is in the trash. */
  deletedAt?: string;
  deletedByUserId?: string;
}
