/*
 * Shows the strip of five KPI cards at the top of the overview. Each card takes its amount and
 * change from `timeframeBooks` by way of `overviewFigures`, and its small series from
 * `monthlySums`. The two resources load apart, so a card can show its amount before its series has
 * come.
 */
import { HandCoins, ReceiptText, Scale, TrendingDown, TrendingUp } from 'lucide-preact';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { KpiStrip, LoadedKpi, type KpiCardProps } from '#ui/display/kpi-card.tsx';
import { gainTone } from '#ui/theme/tone.ts';
import { timeframeBooks } from '../timeframe/timeframe-books.ts';
import {
  changeText,
  debtorsOpener,
  figureLabel,
  overviewFigures,
  type Figure,
  type FigureName,
} from './overview-figures.ts';
import { monthlySums } from './overview-ledger.ts';

/** What grows when things go badly. */
const COSTS: readonly FigureName[] = ['expenses', 'payables'];

/**
 * `holds` says what the amount covers. With no change to show, it takes the place of the note on
 * missing prior-year data; otherwise it follows the comparison.
 */
function cardFigures(name: FigureName, { amount, change }: Figure, holds?: string): Partial<KpiCardProps> {
  const value = formatMoney(amount);
  if (change === null) return { value, caption: holds ?? lang('no prior-year data', 'hakuna data ya mwaka jana') };
  // For a cost the sign is turned for the tone alone: expenses up by 10 still read `▲ 10%`, but
  // `gainTone` is given -10.
  return {
    value,
    change: { text: changeText(change), tone: gainTone(COSTS.includes(name) ? -change : change) },
    caption: dotted(lang('vs last year', 'ukilinganisha na mwaka jana'), holds),
  };
}

type FigureCardProps = { name: FigureName; holds?: string } & Pick<KpiCardProps, 'tone' | 'icon' | 'hint' | 'onClick'>;

/**
 * `name` picks the label, the figure and the monthly series alike, so the keys of `monthlySums`
 * have to match `FigureName`. Until those sums are loaded the series is undefined.
 */
function FigureCard({ name, holds, ...look }: FigureCardProps) {
  return (
    <LoadedKpi
      {...look}
      id={`kpi-${name}`}
      label={figureLabel(name)}
      series={monthlySums.value.data?.[name]}
      resource={timeframeBooks.value}
      figures={(books) => cardFigures(name, overviewFigures(books)[name], holds)}
    />
  );
}

export function OverviewKpis() {
  return (
    <KpiStrip>
      <FigureCard name="revenue" tone="success" icon={TrendingUp} />
      <FigureCard name="expenses" tone="danger" icon={TrendingDown} />
      <FigureCard name="profit" tone="highlight" icon={Scale} />
      <FigureCard name="receivables" tone="info" icon={HandCoins} onClick={debtorsOpener()} />
      <FigureCard
        name="payables"
        tone="warning"
        icon={ReceiptText}
        holds={lang('all debts but loans', 'madeni yote bila mikopo')}
        hint={lang(
          'Everything owed except borrowings — supplier bills, accruals, tax and customer deposits. Loans are shown separately.',
          'Madeni yote isipokuwa mikopo — bili za wasambazaji, malimbikizo, kodi na amana za wateja. Mikopo huonyeshwa kando.',
        )}
      />
    </KpiStrip>
  );
}
