export interface TemplateComponent {
  type: string;
  format?: string;
  text?: string | undefined;
  buttons?: { type?: string; text?: string; url?: string }[];
}

export interface WhatsAppTemplate {
  name: string;
  status: string;
  category?: string;
  language?: string;
  components?: TemplateComponent[];
}

export const HEADER_FORMATS = ['TEXT', 'IMAGE', 'VIDEO', 'DOCUMENT', 'NONE'] as const;

export type HeaderFormat = (typeof HEADER_FORMATS)[number];

const PLACEHOLDER = /\{\{\s*(\d+)\s*\}\}/g;

/** Only an approved template may open a conversation, and a sign-in code is never sent by hand. */
export function isUsableTemplate({ status, category }: WhatsAppTemplate): boolean {
  return status.toUpperCase() === 'APPROVED' && category?.toUpperCase() !== 'AUTHENTICATION';
}

/** The distinct numbers of a text's placeholders, lowest first. */
export function placeholderNumbers(text = ''): number[] {
  const numbers = Array.from(text.matchAll(PLACEHOLDER), ([, number]) => Number(number));
  return [...new Set(numbers)].toSorted((first, second) => first - second);
}

/** Plain texts, with each placeholder between them as its number. */
export function splitAtPlaceholders(text: string): (string | number)[] {
  return text.split(PLACEHOLDER).map((piece, index) => (index % 2 === 1 ? Number(piece) : piece));
}

/** The first value goes to the lowest number, so `{{1}}` and `{{3}}` take two values. */
export function fillPlaceholders(text: string, values: readonly string[]): string {
  const numbers = placeholderNumbers(text);
  return text.replaceAll(PLACEHOLDER, (written, number: string) => values[numbers.indexOf(Number(number))] ?? written);
}

export function needsMedia(format: HeaderFormat): format is 'IMAGE' | 'VIDEO' | 'DOCUMENT' {
  return format !== 'TEXT' && format !== 'NONE';
}

/** What a template demands of whoever sends it. */
export function describeTemplate({ name, language, category, components = [] }: WhatsAppTemplate) {
  const part = (type: string) => components.find((component) => component.type.toUpperCase() === type);
  const header = part('HEADER');
  const givenFormat = header && (header.format || 'TEXT').toUpperCase();
  const headerFormat: HeaderFormat = HEADER_FORMATS.find((format) => format === givenFormat) ?? 'NONE';
  const headerText = headerFormat === 'TEXT' ? (header?.text ?? '') : '';
  const bodyText = part('BODY')?.text ?? '';
  const buttons = part('BUTTONS')?.buttons ?? [];
  return {
    name,
    language: language || 'en',
    category: (category || 'MARKETING').toUpperCase(),
    headerFormat,
    headerText,
    headerHasVariable: placeholderNumbers(headerText).length > 0,
    bodyText,
    bodyVariables: placeholderNumbers(bodyText).length,
    footerText: part('FOOTER')?.text ?? '',
    buttons,
    buttonLabels: buttons.flatMap(({ text }) => text || []),
  };
}

export type TemplateShape = ReturnType<typeof describeTemplate>;
