/** Without I, O, l, 0 and 1, which are mistaken for each other. */
const ALPHABET = 'ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789!@#$%';

export function generatePassword(): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => ALPHABET[byte % ALPHABET.length]).join('');
}

/** People type the whole address into the field for its first part. */
export function normalizeMailboxLocal(typed: string): { localPart: string; domain: string } {
  const [local = '', domain = ''] = typed.trim().toLowerCase().split('@');
  return { localPart: local.replaceAll(/[^a-z\d._+-]/g, ''), domain };
}
