/*
 * Turns raw tool names and tool results into short text for cards and tables, and finds the file
 * links inside a result. Nothing here keeps state or draws: the functions take values of unknown
 * shape and give back strings, rows or links. Lists and records are each shortened in their own
 * way, and other values fall back on `asText`.
 */
import { firstText } from '#contract/fields.ts';
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';

const LONGEST_VALUE = 180;

const FIRST_KEYS =
  'name displayName title reference invoiceNumber number customerName vendorName amount total totalAmount status date dueDate email'.split(
    ' ',
  );
const URL_KEYS =
  'downloadUrl download_url fileUrl file_url pdfUrl pdf_url excelUrl excel_url csvUrl csv_url url link href documentUrl reportUrl'.split(
    ' ',
  );
const LABEL_KEYS = ['fileName', 'file_name', 'filename', 'name', 'title', 'label'];
/**
 * An address must start with http or a slash, and its ending must stand last or before a query:
 * `/r.PDF?x=1` matches, `/page` does not.
 */
const FILE_ADDRESS = /^(?:http|\/).*?\.(pdf|xlsx?|csv|zip|png|jpe?g|docx?|txt)(?:$|\?)/i;

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/**
 * JSON.stringify gives undefined for undefined or a function, hence the empty string.
 */
export const asText = (value: unknown) => (typeof value === 'string' ? value : (JSON.stringify(value) ?? ''));

/** `invoices.create` is "Create invoice". */
export function actionTitle(toolName: string): string {
  const [things = '', verb] = toolName.replaceAll('_', ' ').split('.');
  if (verb === undefined) return toolName || lang('Action', 'Kitendo');
  // `categories` becomes `category` by the first rule, while the lookbehind keeps the double s of
  // `address`.
  const noun = things.replace(/ies$/, 'y').replace(/(?<!s)s$/, '');
  return capitalise(verb.includes(' ') ? verb : `${verb} ${noun}`);
}

function summarizeList(values: unknown[]): string {
  if (values.length === 0) return lang('0 items', 'vipengele 0');
  const nameOf = (value: unknown, index: number) =>
    firstText(value, ['name', 'fullName', 'displayName', 'title']) ??
    lang(`Item ${index + 1}`, `Kipengele ${index + 1}`);
  // The first value decides how the whole list is written: records by name, at most three, and
  // other values as text, at most five.
  const shown = isRecord(values[0]) ? values.slice(0, 3).map(nameOf) : values.slice(0, 5).map(asText);
  const count = lang(`${values.length} item(s)`, `vipengele ${values.length}`);
  return `${count}: ${shown.join(', ')}${values.length > shown.length ? ' …' : ''}`;
}

export function summarizeActionValue(value: unknown): string {
  if (value == null) return '';
  if (Array.isArray(value)) return summarizeList(value);
  const text = asText(value);
  return text.length > LONGEST_VALUE ? `${text.slice(0, LONGEST_VALUE)}…` : text;
}

/** The eight most telling fields of a record, less the empty ones among them. */
export function resultRows(record: Record<string, unknown>): { label: string; value: string }[] {
  // A Set keeps the order of insertion, so known keys lead and none comes twice. The cut to eight
  // precedes the null check, so a null field still uses up a place.
  const keys = new Set([...FIRST_KEYS.filter((key) => key in record), ...Object.keys(record)]);
  return [...keys]
    .slice(0, 8)
    .flatMap((key) => (record[key] == null ? [] : [{ label: key, value: asText(record[key]) }]));
}

export interface DownloadLink {
  url: string;
  label: string;
  ext: string;
}

export function findDownloadUrls(value: unknown): DownloadLink[] {
  if (!isRecord(value)) return [];
  const own = URL_KEYS.flatMap((key) => {
    const url = firstText(value, [key]) ?? '';
    const ext = FILE_ADDRESS.exec(url)?.[1]?.toLowerCase();
    return ext ? [{ url, ext, label: firstText(value, LABEL_KEYS) ?? '' }] : [];
  });
  // Arrays pass `isRecord` too, so links are found in nested lists, each labelled from the record
  // that holds it.
  return [...own, ...Object.values(value).flatMap(findDownloadUrls)];
}
