import { formatNumber } from '#core/money.ts';
import { Text } from '#ui/display/text.tsx';
import { type Column, numberColumn } from '#ui/table/columns.tsx';
import { PROJECT_WORDS } from './project-terms.ts';

type Figure = number | null | undefined;

const unlessUnset = (format: (value: number) => string) => (value: Figure) =>
  typeof value === 'number' && Number.isFinite(value) ? format(value) : '—';

/** Zero spend is a fact, and shows as 0. A missing figure is not, and shows as a dash. */
export const money = unlessUnset((value) => formatNumber(value));
export const qty = unlessUnset((value) => formatNumber(value, 3));
export const pct = unlessUnset((value) => `${value.toFixed(1)}%`);

type FigureOptions<Row> = NonNullable<Parameters<typeof numberColumn<Row>>[2]> & {
  /** Why a figure may be missing. */
  unset?: string;
};

/** Money, unless another `format` is given. */
export function figureColumn<Row>(
  header: string,
  value: (row: Row) => Figure,
  options: FigureOptions<Row> = {},
): Column<Row> {
  const { unset = PROJECT_WORDS.notSet(), format = money, ...look } = options;
  return {
    ...numberColumn(header, value, { ...look, format }),
    cell(row) {
      const figure = value(row);
      return typeof figure === 'number' ? (
        format(figure)
      ) : (
        <Text tone="neutral" title={unset}>
          —
        </Text>
      );
    },
  };
}
