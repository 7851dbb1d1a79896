/*
 * Shows the lines of one document as a table. Each line is flattened into a row of its own
 * followed by one row for each component of its package, and both kinds take the same row shape,
 * so the columns need not tell them apart. Which columns appear depends on the lines themselves
 * and on whether amounts are wanted.
 */
import type { AccountingDocument, DocumentLine, PackageComponent } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity, formatRate } from '#core/money.ts';
import { formatUnitPrice } from '#documents/text/line-cells.ts';
import { splitLineDescription } from '#documents/text/line-description.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { amountColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';

interface ShownLine {
  title: string;
  detail?: string;
  /**
   * Text already formatted, because a line's own discount is a rate and a component's is an amount
   * of money.
   */
  discount?: string;
  /**
   * Set on components alone; the table mutes their rows by it.
   */
  isComponent?: boolean;
  quantity: number;
  unit?: string | undefined;
  weight?: string | undefined;
  dimensions?: string | undefined;
  unitPrice: number;
  taxRate: number | undefined;
  total: number;
}

function shownComponent(component: PackageComponent, currencyCode: string): ShownLine {
  // `??` passes over only null and undefined, so a line discount of 0 wins over a package discount
  // of 500, and no discount is shown.
  const discount = component.lineDiscountAmount ?? component.packageDiscountAmount ?? 0;
  return {
    title: `↳ ${component.itemName || component.description || lang('Package component', 'Sehemu ya kifurushi')}`,
    discount: discount > 0 ? formatMoney(discount, currencyCode) : undefined,
    isComponent: true,
    quantity: component.quantity ?? 0,
    unitPrice: component.unitPrice ?? component.listPrice ?? 0,
    taxRate: component.taxRate,
    total: component.lineTotal ?? component.lineSubtotal ?? 0,
  };
}

function shownLines(line: DocumentLine, currencyCode: string): ShownLine[] {
  // `||` lets an empty description fall back to the item's name.
  const { title, body } = splitLineDescription(line.description || line.itemName);
  // A missing or zero quantity is shown as 1 here, whereas a component's missing quantity becomes
  // 0. An empty body joins to '', which the description cell leaves out.
  const own = {
    title: title || '—',
    detail: body.join('\n'),
    discount: line.lineDiscountRate ? formatRate(line.lineDiscountRate) : undefined,
    quantity: line.quantity || 1,
    unit: line.unitOfMeasure ?? line.unit,
    weight: line.weight,
    dimensions: line.dimensions,
    unitPrice: line.unitPrice,
    taxRate: line.taxRate,
    total: line.lineTotal ?? line.lineSubtotal,
  };
  // The line comes before its components, so a package of two gives three rows in a fixed order.
  return [own, ...(line.packageComponents ?? []).map((component) => shownComponent(component, currencyCode))];
}

function descriptionColumn(): Column<ShownLine> {
  return {
    header: WORDS.description(),
    cell: ({ title, detail, discount }) => (
      <>
        {title}{' '}
        {discount && (
          <Text size="small" tone="warning">
            {lang('discount', 'punguzo')} {discount}
          </Text>
        )}
        {detail && (
          <Text block size="small" tone="neutral">
            {detail}
          </Text>
        )}
      </>
    ),
  };
}

/** A stored document's lines, each package followed by what it holds. */
export function DocumentLines({
  document,
  withAmounts = true,
}: {
  document: AccountingDocument;
  /**
   * False leaves out the unit price, tax and total columns.
   */
  withAmounts?: boolean;
}) {
  // Rows carry no currency of their own, so the total column reads the document's.
  const currency = () => document.currencyCode;
  // One line with either a weight or dimensions brings in both columns; rows without a value stay
  // in the table.
  const isMeasured = document.lines.some((line) => line.weight || line.dimensions);
  // `as const` keeps 'end' a literal type, which would otherwise widen to string in this shared
  // object.
  const figure = { align: 'end', nowrap: true } as const;
  return (
    <Table<ShownLine>
      cards
      label={lang('Line items', 'Bidhaa za hati')}
      rows={document.lines.flatMap((line) => shownLines(line, document.currencyCode))}
      rowKind={(line) => line.isComponent && 'muted'}
      columns={[
        descriptionColumn(),
        textColumn(
          lang('Qty', 'Idadi'),
          (line) => `${formatQuantity(line.quantity)} ${line.unit ?? ''}`.trim(),
          figure,
        ),
        isMeasured && textColumn(lang('Weight', 'Uzito'), (line) => line.weight, figure),
        isMeasured && textColumn(lang('Dimensions', 'Vipimo'), (line) => line.dimensions, figure),
        withAmounts &&
          textColumn(
            lang('Unit Price', 'Bei'),
            ({ quantity, unitPrice }) => formatUnitPrice({ quantity, unitPrice }, document.currencyCode),
            figure,
          ),
        withAmounts && textColumn(WORDS.tax(), (line) => formatRate(line.taxRate), figure),
        withAmounts && amountColumn(WORDS.total(), (line) => line.total, { currency, strong: true }),
      ]}
    />
  );
}
