/** Uploaded item pictures are stored as paths below `/api`; any other address stands as it is. */
export function pictureAddress(stored: string): string {
  return stored.startsWith('/') ? `/api${stored}` : stored;
}
