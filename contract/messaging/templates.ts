/*
 * Holds the built-in message texts in English and Swahili, and the two functions that read and
 * fill the `{{name}}` variables in any such text. One pattern serves both, so a name that
 * `extractTemplateVars` lists is exactly one that `fillTemplate` can replace. The sample values
 * are keyed by those same names: `sampleValues` picks the set for a language, and `fillTemplate`
 * can put it into a body. Nothing here sends a message or changes shared state.
 */
import type { Channel } from '../documents/sending.ts';
import type { Language } from '../wording.ts';

export interface TemplateFields {
  key: string;
  name: string;
  /**
   * Text with its variables in double braces, as `{{amount}}`.
   */
  bodyTemplate: string;
  channels: Channel[];
}

export const TEMPLATE_CHANNELS = ['sms', 'whatsapp', 'email'] as const;

/**
 * The `g` flag is required: `matchAll` and `replaceAll` throw without it. Neither carries a
 * position over from an earlier call, so one shared pattern will do, whereas `test` or `exec`
 * would leave `lastIndex` moved. Spaces are not allowed inside the braces: `{{ amount }}` is plain
 * text.
 */
const VARIABLE = /\{\{(\w+)\}\}/g;

/** Each name once, in the order of first appearance. */
export function extractTemplateVars(body: string): string[] {
  // The comma skips the whole match and takes the name alone. A `Set` drops repeats and keeps
  // insertion order, so 'Dear {{a}}, {{b}} and {{a}}' gives `a`, `b`. A body without variables
  // gives an empty list.
  return [...new Set(Array.from(body.matchAll(VARIABLE), ([, name = '']) => name))];
}

/** A variable without a value stays as written. */
export function fillTemplate(body: string, values: Record<string, string | number>): string {
  // A function as the replacement puts the value in literally, where a string would have `$&` or
  // `$1` expanded. `Object.hasOwn` keeps inherited names out, so `{{toString}}` stays as written,
  // while 0 and an empty string do count as values. The text is read once: braces that arrive
  // inside a value are not filled in turn.
  return body.replaceAll(VARIABLE, (written, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : written,
  );
}

/**
 * Keys must match the variable names letter for letter, capitals and underscores included, or the
 * preview keeps the braces.
 */
const SAMPLE_VALUES = {
  customerName: 'Amina Hassan',
  companyName: 'Duka Bora Ltd',
  invoiceNumber: 'INV-2026-0042',
  amount: 'TSh 150,000',
  dueDate: 'March 25, 2026',
  portalLink: 'https://portal.example.com/invoices/0042',
  orderNumber: 'ORD-0088',
  deliveryDate: 'March 20, 2026',
  trackingLink: 'https://shop.example.com/track/0088',
  date: 'March 22, 2026',
  time: '10:00 AM',
  supportPhone: 'your phone number',
  otpCode: '482913',
  expiryMinutes: '5',
  offerDetails: '20% off all products this week',
  expiryDate: 'March 31, 2026',
  storeLink: 'https://shop.example.com',
  receiptNumber: 'REC-TRA-9981',
  verificationUrl: 'https://verify.example.com/9981',
};

/**
 * The spread comes first so that the Swahili entries replace the English ones; a key not repeated
 * here, such as `amount`, keeps its English sample. The time is the same hour on the Swahili
 * clock, which counts from six in the morning: 10:00 AM is 4:00 asubuhi.
 */
const SWAHILI_SAMPLE_VALUES = {
  ...SAMPLE_VALUES,
  dueDate: '25 Machi 2026',
  deliveryDate: '20 Machi 2026',
  date: '22 Machi 2026',
  time: '4:00 asubuhi',
  supportPhone: 'namba yako ya simu',
  offerDetails: 'Punguzo la 20% kwa bidhaa zote wiki hii',
  expiryDate: '31 Machi 2026',
};

/**
 * Any language but `sw` gets the English set. The shared object itself is returned, so a caller
 * that wants to change a value must copy it first.
 */
export const sampleValues = (language: Language) => (language === 'sw' ? SWAHILI_SAMPLE_VALUES : SAMPLE_VALUES);

interface DefaultTemplate extends TemplateFields {
  category: string;
  swahiliName: string;
  /**
   * Uses the same variables as `bodyTemplate`, so one set of values fills either text.
   */
  swahiliBody: string;
}

/**
 * Each `key` occurs once and tells the entries apart. When a variable is renamed, change it in
 * both bodies and in the sample values together.
 */
export const DEFAULT_TEMPLATES: readonly DefaultTemplate[] = [
  {
    key: 'otp_verification',
    name: 'Verification code',
    swahiliName: 'Msimbo wa uthibitisho',
    category: 'Authentication',
    channels: ['sms'],
    bodyTemplate: 'Your {{companyName}} code is {{otpCode}}. It expires in {{expiryMinutes}} minutes. Do not share it.',
    swahiliBody:
      'Msimbo wako wa {{companyName}} ni {{otpCode}}. Utakwisha baada ya dakika {{expiryMinutes}}. Usimpe mtu yeyote.',
  },
  {
    key: 'invoice_sent',
    name: 'Invoice sent',
    swahiliName: 'Ankara imetumwa',
    category: 'Sales',
    channels: ['sms', 'whatsapp', 'email'],
    bodyTemplate:
      'Dear {{customerName}}, invoice {{invoiceNumber}} for {{amount}} is due on {{dueDate}}. View it at {{portalLink}}',
    swahiliBody:
      'Ndugu {{customerName}}, ankara {{invoiceNumber}} ya {{amount}} inatakiwa kulipwa ifikapo {{dueDate}}. Iangalie hapa: {{portalLink}}',
  },
  {
    key: 'payment_reminder',
    name: 'Payment reminder',
    swahiliName: 'Kikumbusho cha malipo',
    category: 'Sales',
    channels: ['sms', 'whatsapp', 'email'],
    bodyTemplate:
      'Dear {{customerName}}, {{amount}} on invoice {{invoiceNumber}} was due on {{dueDate}}. Questions? Call {{supportPhone}}.',
    swahiliBody:
      'Ndugu {{customerName}}, {{amount}} ya ankara {{invoiceNumber}} ilitakiwa kulipwa {{dueDate}}. Una swali? Piga {{supportPhone}}.',
  },
  {
    key: 'payment_received',
    name: 'Payment received',
    swahiliName: 'Malipo yamepokelewa',
    category: 'Sales',
    channels: ['sms', 'whatsapp'],
    bodyTemplate: 'Thank you, {{customerName}}. {{companyName}} has received {{amount}} for invoice {{invoiceNumber}}.',
    swahiliBody: 'Asante, {{customerName}}. {{companyName}} imepokea {{amount}} ya ankara {{invoiceNumber}}.',
  },
  {
    key: 'order_confirmation',
    name: 'Order confirmation',
    swahiliName: 'Uthibitisho wa oda',
    category: 'Orders',
    channels: ['sms', 'whatsapp', 'email'],
    bodyTemplate: 'Dear {{customerName}}, order {{orderNumber}} is confirmed and will arrive by {{deliveryDate}}.',
    swahiliBody: 'Ndugu {{customerName}}, oda {{orderNumber}} imethibitishwa na itafika ifikapo {{deliveryDate}}.',
  },
  {
    key: 'order_dispatched',
    name: 'Order on its way',
    swahiliName: 'Oda iko njiani',
    category: 'Orders',
    channels: ['sms', 'whatsapp'],
    bodyTemplate: 'Order {{orderNumber}} from {{companyName}} is on its way. Follow it at {{trackingLink}}',
    swahiliBody: 'Oda {{orderNumber}} kutoka {{companyName}} iko njiani. Ifuatilie hapa: {{trackingLink}}',
  },
  {
    key: 'fiscal_receipt',
    name: 'TRA fiscal receipt',
    swahiliName: 'Risiti ya TRA',
    category: 'TRA',
    channels: ['sms', 'email'],
    bodyTemplate: 'Receipt {{receiptNumber}} for {{amount}} from {{companyName}}. Verify it at {{verificationUrl}}',
    swahiliBody: 'Risiti {{receiptNumber}} ya {{amount}} kutoka {{companyName}}. Ihakiki hapa: {{verificationUrl}}',
  },
  {
    key: 'task_assigned',
    name: 'Task assigned',
    swahiliName: 'Kazi imepangwa',
    category: 'HR',
    channels: ['sms', 'whatsapp'],
    bodyTemplate: '{{employee_name}}, {{assigner_name}} has given you a task: {{task_title}}. Due: {{due_date}}.',
    swahiliBody: '{{employee_name}}, {{assigner_name}} amekupangia kazi: {{task_title}}. Mwisho: {{due_date}}.',
  },
  {
    key: 'special_offer',
    name: 'Special offer',
    swahiliName: 'Ofa maalum',
    category: 'CRM',
    channels: ['sms', 'whatsapp', 'email'],
    bodyTemplate:
      'Hello {{customerName}}! {{offerDetails}} at {{companyName}}, until {{expiryDate}}. Shop at {{storeLink}}',
    swahiliBody:
      'Habari {{customerName}}! {{offerDetails}} kwa {{companyName}}, hadi {{expiryDate}}. Nunua hapa: {{storeLink}}',
  },
  {
    key: 'appointment_reminder',
    name: 'Appointment reminder',
    swahiliName: 'Kikumbusho cha miadi',
    category: 'General',
    channels: ['sms', 'whatsapp'],
    bodyTemplate:
      'Dear {{customerName}}, {{companyName}} expects you on {{date}} at {{time}}. To change it, call {{supportPhone}}.',
    swahiliBody:
      'Ndugu {{customerName}}, {{companyName}} inakutarajia {{date}} saa {{time}}. Kubadilisha, piga {{supportPhone}}.',
  },
];
