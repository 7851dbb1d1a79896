export const WORDING_FIELDS = ['emailSubject', 'emailTextBody', 'smsBody', 'smsBodyEn', 'whatsappBody'] as const;

export type WordingField = (typeof WORDING_FIELDS)[number];
export type Wording = Partial<Record<WordingField, string>>;

/** A message that a module sends by itself. Its texts may hold placeholders such as `{{name}}`. */
export interface NotificationTemplate {
  key: string;
  name?: string;
  nameSw?: string;
  channels: ('sms' | 'email' | 'whatsapp')[];
  defaults?: Wording;
  /** The company's own wording. Where a field is missing or empty, the default applies. */
  copy?: Wording;
}

export const PLACEHOLDER = /\{\{\s*(\w+)\s*\}\}/g;

export function effectiveWording({ copy, defaults }: NotificationTemplate, field: WordingField): string {
  return copy?.[field] || defaults?.[field] || '';
}

export function editableFields({ defaults = {}, ...template }: NotificationTemplate): WordingField[] {
  const channels = template.channels ?? [];
  const isShown: Record<WordingField, boolean> = {
    emailSubject: channels.includes('email'),
    emailTextBody: channels.includes('email') && Boolean(defaults.emailTextBody || defaults.emailSubject),
    smsBody: channels.includes('sms'),
    smsBodyEn: Boolean(defaults.smsBodyEn),
    whatsappBody: channels.includes('whatsapp'),
  };
  return WORDING_FIELDS.filter((field) => isShown[field]);
}

export function placeholdersIn(wording: Wording = {}): string[] {
  const found = Object.values(wording).join(' ').matchAll(PLACEHOLDER);
  return [...new Set(Array.from(found, ([, name = '']) => name))];
}
