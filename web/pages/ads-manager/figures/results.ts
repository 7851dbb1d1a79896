/*
 * Turns the result counts of ad figures, keyed by result type, into totals, costs and wording for
 * display. `shownResults` picks the entries, and the total, the joined text and the summary all
 * start from it, so they agree on which types take part. `resultShort` works from bare counts
 * instead and names only the largest type. The catalogue may be undefined throughout; labels then
 * fall back to the type put in words.
 */
import type { Counts, MetricCatalogue } from '#contract/ads-manager/insight.ts';
import { sumBy } from '#contract/money.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { type Figures, soleSpend } from './figures.ts';

type Catalogue = Partial<MetricCatalogue> | undefined;

export const resultsWord = () => lang('Results', 'Matokeo');
export const costPerResultWord = () => lang('Cost per result', 'Gharama kwa tokeo');

const typeOf = (catalogue: Catalogue, type: string | undefined) =>
  catalogue?.resultTypes?.find(({ key }) => key === type);

export function resultLabel(catalogue: Catalogue, type: string): string {
  // `labelSw` defaults to `label`, so a type with one label shows it in both languages.
  const { label = inWords(type), labelSw = label } = typeOf(catalogue, type) ?? {};
  return lang(label, labelSw);
}

const countText = (catalogue: Catalogue, [type, count]: [string, number]) =>
  `${formatNumber(count)} ${resultLabel(catalogue, type).toLowerCase()}`;

export const withResults = (results: Counts) => Object.entries(results).filter(([, count]) => count > 0);

function shownResults({ results }: Figures) {
  const all = Object.entries(results);
  // A lone type is kept even at zero, so its own label still shows beside the 0. With two or more
  // types the zeros drop out, and if all are zero the list is empty and `resultsText` gives "0".
  return all.length === 1 ? all : withResults(results);
}

export const resultCount = (figures: Figures) => sumBy(shownResults(figures), ([, count]) => count);

export const resultsText = (catalogue: Catalogue, figures: Figures) =>
  shownResults(figures)
    .map((entry) => countText(catalogue, entry))
    .join(' · ') || '0';

/** Results of different goals are listed apart, and only a single goal has a cost. */
export function resultSummary(catalogue: Catalogue, figures: Figures) {
  const shown = shownResults(figures);
  const single = shown.length === 1 ? shown[0]?.[0] : undefined;
  const count = resultCount(figures);
  const spend = soleSpend(figures);
  const isPerThousand = !!single && !!catalogue?.perThousand?.includes(single);
  // The count is checked first, so nothing is divided by zero. A spend of 50 over 20,000 results
  // of a per-thousand type gives 50 / 20000 * 1000 = 2.5.
  const cost = single && count && spend ? (spend.amount / count) * (isPerThousand ? 1000 : 1) : 0;
  const { costLabel, costLabelSw } = typeOf(catalogue, single) ?? {};
  const text = resultsText(catalogue, figures);
  return {
    single,
    count,
    cost,
    isPerThousand,
    text,
    /** The count under its own label, or the list. */
    value: single ? formatNumber(count) : text,
    label: single ? resultLabel(catalogue, single) : resultsWord(),
    costLabel: costLabel ? lang(costLabel, costLabelSw ?? costLabel) : costPerResultWord(),
    costText: single && count && spend ? formatMoney(cost, spend.currency) : '—',
  };
}

export function resultShort(catalogue: Catalogue, results: Counts): string {
  // `withResults` builds a new array, so sorting in place leaves the counts alone.
  const [top, ...others] = withResults(results).sort(([, first], [, second]) => second - first);
  if (!top) return '';
  const more =
    others.length > 0
      ? ` · +${others.length} ${lang(others.length === 1 ? 'other goal' : 'other goals', 'malengo mengine')}`
      : '';
  return countText(catalogue, top) + more;
}
