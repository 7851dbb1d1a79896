/*
 * Prints a document's lines as a table whose columns depend on the document type, the layout and
 * the lines themselves. LineTable assembles the column list, then runs each column's cell function
 * for each line. The children, whatever closes the document, go into a last row inside the same
 * table body as the final lines.
 */
import type { ComponentChildren } from 'preact';
import type { PrintLine } from '#contract/documents/document-data.ts';
import { linesCarryAmounts } from '#contract/documents/document-type.ts';
import {
  formatLineDiscount,
  formatLineTax,
  formatUnitPrice,
  hasLineDiscount,
  printedAmounts,
  printLineImageSrc,
} from '../text/line-cells.ts';
import { splitLineDescription } from '../text/line-description.ts';
import { formatCurrency } from '../text/print-formats.ts';
import { pictureSources } from './picture-sources.ts';
import type { PrintJob } from './print-job.ts';

type LineTableProps = PrintJob & {
  layout: 'exec' | 'ledger';
  /** What ends the document. A page never opens with it alone: the last lines go with it. */
  children: ComponentChildren;
};

/**
 * The heading doubles as the key of the column's cells, so two columns of one table must not share
 * it. The index given to cell is the line's place in the model.
 */
interface Column {
  heading: string;
  class?: string;
  cell: (line: PrintLine, index: number) => ComponentChildren;
}

function ItemCell({ line, layout, withDetail }: { line: PrintLine; layout: string; withDetail: boolean }) {
  const { title, body } = splitLineDescription(line.description);
  // A note takes the place of the SKU; the two are not printed together. Both count as detail, so
  // switching item descriptions off hides them along with the body text.
  const remark = line.note || (line.sku ? `SKU: ${line.sku}` : '');
  const details = withDetail ? [...body, remark].filter(Boolean) : [];
  const picture = printLineImageSrc(line, pictureSources());
  return (
    <div class="doc-item">
      {picture && <img class="doc-item-picture" src={picture} alt="" />}
      <div>
        <strong>{title || 'Item'}</strong>
        {details.map((detail) => (
          <div key={detail} class={`${layout}-line-note`}>
            {detail}
          </div>
        ))}
      </div>
    </div>
  );
}

function amountColumns({ model, layout }: LineTableProps): Column[] {
  const { lines = [], currencyCode } = model;
  // A tax rate of 0 does not bring up the column; one line with another rate does, for the whole
  // table.
  const hasTaxColumn = layout === 'ledger' && lines.some((line) => line.taxRate);
  // Worked out for all lines at once and read back by index, so the rows must keep the order of
  // the model's lines.
  const amounts = printedAmounts(lines, hasTaxColumn, currencyCode);
  const figure = (heading: string, cell: Column['cell']): Column => ({ heading, class: 'is-figure', cell });
  // Optional columns yield false when not wanted and are filtered out at the end. In the last
  // column a line's own totalText prints just when total is null or undefined; a total of 0 is
  // still formatted as an amount.
  return [
    figure('Unit Price', (line) => formatUnitPrice(line, currencyCode)),
    lines.some(hasLineDiscount) && figure('Discount', (line) => formatLineDiscount(line, currencyCode)),
    hasTaxColumn && figure('Tax', formatLineTax),
    figure('Amount', ({ total, totalText }, index) => (
      <strong>{(total == null && totalText) || formatCurrency(amounts[index], currencyCode)}</strong>
    )),
  ].filter((column) => column !== false);
}

const UNPRICED_COLUMNS: Column[] = [
  { heading: 'Unit', cell: (line) => line.unitLabel || '-' },
  { heading: 'Note', cell: (line) => line.note || '-' },
];

export function LineTable(props: LineTableProps) {
  const { model, template, layout, children } = props;
  // Without lines there is no table to hold the ending, so it is returned bare and still prints.
  if (!model.lines?.length) return <>{children}</>;

  // A missing quantity prints as 1, while a quantity of 0 stays 0.
  const columns: Column[] = [
    { heading: '#', class: 'is-number', cell: (_line, index) => index + 1 },
    {
      heading: 'Item',
      cell: (line) => <ItemCell line={line} layout={layout} withDetail={template.includeItemDescription} />,
    },
    { heading: 'Qty', class: 'is-figure', cell: (line) => line.quantity ?? 1 },
    ...(linesCarryAmounts(model.documentType) ? amountColumns(props) : UNPRICED_COLUMNS),
  ];
  const rows = model.lines.map((line, index) => (
    <tr key={index}>
      {columns.map((column) => (
        <td key={column.heading} class={column.class}>
          {column.cell(line, index)}
        </td>
      ))}
    </tr>
  ));
  // An even number of rows before the last ones keeps the stripes of a design in step.
  const firstKept = Math.max(rows.length - 2 - (rows.length % 2), 0);
  // With 7 rows, firstKept is 7 - 2 - 1 = 4 and three rows stay with the ending; with 6 it is also
  // 4 and two stay. One or two rows all go with the ending.
  return (
    <section class="doc-lines">
      {model.linesHeading && <h2 class="doc-card-title">{model.linesHeading}</h2>}
      <table class="doc-table">
        <thead>
          <tr>
            {columns.map((column) => (
              <th key={column.heading} class={column.class}>
                {column.heading}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>{rows.slice(0, firstKept)}</tbody>
        <tbody class="doc-ending">
          {rows.slice(firstKept)}
          <tr>
            <td class="doc-ending-cell" colSpan={columns.length}>
              {children}
            </td>
          </tr>
        </tbody>
      </table>
    </section>
  );
}
