import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { KpiStrip, LoadedKpi, type KpiCardProps } from '#ui/kpi-card.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { timeframeBooks } from '../timeframe/timeframe-books.ts';
import { changeText, figureLabel, overviewFigures, type Figure, type FigureName } from './overview-figures.ts';
import { overviewLedger } from './overview-ledger.ts';

function cardFigures({ amount, change }: Figure, tone: Tone | undefined): Partial<KpiCardProps> {
  const value = formatMoney(amount);
  if (change === null) return { value, caption: lang('no prior-year data', 'hakuna data ya mwaka jana') };
  return {
    value,
    change: { text: changeText(change), tone },
    caption: lang('vs last year', 'ukilinganisha na mwaka jana'),
  };
}

function FigureCard({ name, ...look }: { name: FigureName } & Pick<KpiCardProps, 'tone' | 'hint'>) {
  return (
    <LoadedKpi
      {...look}
      id={`kpi-${name}`}
      label={figureLabel(name)}
      series={overviewLedger.value.data?.series[name]}
      resource={timeframeBooks.value}
      figures={(books) => cardFigures(overviewFigures(books)[name], look.tone)}
    />
  );
}

export function OverviewKpis() {
  return (
    <KpiStrip>
      <FigureCard name="revenue" tone="success" />
      <FigureCard name="expenses" tone="danger" />
      <FigureCard name="profit" tone="highlight" />
      <FigureCard name="receivables" tone="info" />
      <FigureCard
        name="payables"
        tone="warning"
        hint={lang(
          'Everything owed except borrowings — supplier bills, accruals, tax and customer deposits. Loans are shown separately.',
          'Madeni yote isipokuwa mikopo — bili za wasambazaji, malimbikizo, kodi na amana za wateja. Mikopo huonyeshwa kando.',
        )}
      />
    </KpiStrip>
  );
}
