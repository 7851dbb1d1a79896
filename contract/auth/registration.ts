export const SHORTEST_PASSWORD = 8;

/** What the sign-up page sends, with what was left empty left out. */
export interface Registration {
  fullName: string;
  email: string;
  phone?: string | undefined;
  password: string;
  businessName: string;
  tin: string;
  address?: string | undefined;
  /** The line of business; absent for general trade. */
  plan?: string | undefined;
}

export interface EmailVerdict {
  ok: boolean;
  /** `taken`, or why the address cannot receive mail. */
  reason?: string;
}

/** Two words at least, where punctuation alone is no word. */
export function isRegisteredName(name: string): boolean {
  return name.trim().length >= 4 && name.split(/\s+/).filter((word) => /[a-z\d]/i.test(word)).length >= 2;
}

/** Nine digits and no more: the TIN goes on every fiscal receipt, so a mobile number must not pass for one. */
export function isTin(text: string): boolean {
  return /^[1-9]\d{8}$/.test(text.replaceAll(/\D/g, ''));
}

export function formatTin(text: string): string {
  return text.replaceAll(/\D/g, '').replace(/^(\d{3})(\d{3})/, '$1-$2-');
}
