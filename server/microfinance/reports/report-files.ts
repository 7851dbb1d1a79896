import { formatDayFirst } from '#contract/calendar-day.ts';
import { type Sheet, WORKBOOK_MEDIA_TYPE } from '#contract/files/workbook.ts';
import type {
  Presentation,
  PresentedTable,
  ReportValue,
  ValueFormat,
} from '#contract/microfinance/reports/generated-report.ts';
import { sumBy } from '#contract/money.ts';
import { wordLibrary, workbook } from '#server/platform/reports/libraries.ts';
import { downloadReply } from '#server/platform/reports/table-report.ts';

/** Between the margins of an A4 page, in twentieths of a point. */
const TABLE_WIDTH = 9026;
const ISO_DAY = /\b\d{4}-\d\d-\d\d\b/g;
const dayFirst = (text: string) => text.replaceAll(ISO_DAY, formatDayFirst);

const MEDIA_TYPES = {
  xlsx: WORKBOOK_MEDIA_TYPE,
  xls: 'application/vnd.ms-excel',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
};

export interface ReportDocument extends Presentation {
  /** Without its ending. */
  fileName: string;
  title: string;
  /** Lines under the title, such as the institution and the period. */
  heading: string[];
}

function sheetOf({ title = '', columns = [], rows = [] }: PresentedTable): Sheet {
  const headers = columns.map(({ label, format }) => (format === 'percent' ? `${label} (%)` : label));
  return { name: title, rows: [headers, ...rows.map((row) => columns.map(({ key }) => row[key]))], realDates: true };
}

export function workbookReply(report: ReportDocument, kind: 'xlsx' | 'xls'): Response {
  const { fileName, title, heading, narrative = [], tables = [] } = report;
  const cover = { name: 'Summary', rows: [title, ...heading, '', ...narrative].map((line) => [dayFirst(line)]) };
  const bytes = workbook([cover, ...tables.map(sheetOf)], kind);
  return downloadReply({ name: `${fileName}.${kind}`, type: MEDIA_TYPES[kind], bytes });
}

function textOf(value: ReportValue, format: ValueFormat | undefined): string {
  if (typeof value !== 'number') return value ? dayFirst(value) : '—';
  if (format === 'currency') return Math.round(value).toLocaleString('en-US');
  return value.toLocaleString('en-US') + (format === 'percent' ? '%' : '');
}

async function wordBytes({ title, heading, narrative = [], tables = [] }: ReportDocument): Promise<Uint8Array> {
  const { Document, Packer, Paragraph, Table, TableCell, TableRow, TextRun } = await wordLibrary();

  function tableOf({ columns = [], rows = [] }: PresentedTable) {
    const headers = columns.map(({ label, format }) => (format === 'currency' ? `${label} (TSh)` : (label ?? '')));
    const body = rows.map((row) => columns.map(({ key, format }) => textOf(row[key], format)));
    const lengths = headers.map((header, column) =>
      Math.max(...header.split(' ').map((word) => word.length + 2), ...body.map((texts) => texts[column]?.length ?? 0)),
    );
    const columnWidths = lengths.map((length) => Math.round((TABLE_WIDTH * length) / sumBy(lengths, (each) => each)));
    const rowOf = (texts: string[], isHeader: boolean) =>
      new TableRow({
        tableHeader: isHeader,
        children: columns.map(({ format }, index) => {
          const alignment = format === 'text' || format === 'date' ? 'left' : 'right';
          const run = new TextRun({ text: texts[index], bold: isHeader, size: 18 });
          const width = { size: columnWidths[index] ?? 0, type: 'dxa' } as const;
          return new TableCell({ width, children: [new Paragraph({ alignment, children: [run] })] });
        }),
      });
    return new Table({
      columnWidths,
      width: { size: TABLE_WIDTH, type: 'dxa' },
      margins: { left: 80, right: 80 },
      rows: [rowOf(headers, true), ...body.map((texts) => rowOf(texts, false))],
    });
  }

  const headed = (text: string | undefined) =>
    new Paragraph({ text, heading: 'Heading2', spacing: { before: 280, after: 100 } });
  const children = [
    new Paragraph({ text: title, heading: 'Title' }),
    ...heading.map((text) => new Paragraph(text)),
    headed('Management Notes'),
    ...narrative.map((text) => new Paragraph({ text: dayFirst(text), bullet: { level: 0 } })),
    ...tables.flatMap((table) => [headed(table.title), tableOf(table)]),
  ];
  const styles = { default: { document: { run: { font: 'Calibri' } } } };
  return Packer.toBuffer(new Document({ title, styles, sections: [{ children }] }));
}

/** A route cannot wait for the file to be packed, so it answers with a stream that brings it. */
export function wordReply(report: ReportDocument): Response {
  const bytes = new ReadableStream<Uint8Array>({
    async start(stream) {
      stream.enqueue(await wordBytes(report));
      stream.close();
    },
  });
  return downloadReply({ name: `${report.fileName}.docx`, type: MEDIA_TYPES.docx, bytes });
}
