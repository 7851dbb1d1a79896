/*
 * Shows the weighbridge page: three ticket figures above the ticket list, with the approval
 * decisions on each row. The figures and the list read ticket records through separate sources, so
 * one may arrive before the other, and the cards take undefined until theirs is there. The chosen
 * page size is kept in browser storage and read back when the page renders.
 */
import { today } from '#contract/calendar-day.ts';
import { detailText } from '#contract/manufacturing/action.ts';
import { crushingDate, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import type { PageSize } from '#ui/table/list-rules.ts';
import { flowAction } from '../../forms/open-flow.ts';
import { recordDateColumn } from '../../history/detail-columns.ts';
import { tonnesText, totalOf } from '../frame/figures.ts';
import { tabs } from '../frame/names.ts';
import { decisionsOn } from './certify.ts';
import { approvalColumn, counted, NOT_ON_PHONE, said, TypeList } from './type-list.tsx';

const PAGE_SIZE_KEY = 'vexla-crushing-wb-page-size';
/**
 * 0 stands for showing everything on one page, as storedAs spells it 'all'.
 */
const PAGE_SIZES: PageSize[] = [10, 20, 100, 0];

/**
 * Turns a size into its stored form: 20 becomes '20' and 0, being falsy, becomes 'all'. Reading
 * runs the same function over PAGE_SIZES and compares, so a missing, old or altered value matches
 * nothing and the size falls back to 10.
 */
const storedAs = (size: PageSize) => String(size || 'all');

/**
 * The day is taken inside the reader and not at load, so a page left open past midnight can move
 * to the new day when the figures are worked out again. Weights are stored in kilograms and shown
 * in tonnes: two tickets of 12,000 and 8,500 kg make 20.5 t.
 */
const figures = readFrom([TYPE.ticket], (tickets) => {
  const day = today();
  const ofToday = tickets.filter((ticket) => crushingDate(ticket) === day);
  return {
    today: formatNumber(ofToday.length),
    net: tonnesText(totalOf(ofToday, 'Net (kg)') / 1000),
    all: formatNumber(tickets.length),
  };
});

/**
 * The page size is matched again on each render, while a change is written straight to storage.
 * Unlike the other record pages, this one uses TypeList directly, without tabs, so it does not
 * test whether the ticket stage is on.
 */
export function View() {
  return (
    <Screen
      title={tabs.label('crushing-weighbridge')}
      mainAction={flowAction(TYPE.ticket, lang('New ticket', 'Tiketi mpya'))}
    >
      <KpiStrip>
        <KpiCard label={lang('Tickets today', 'Tiketi leo')} value={figures.data?.today} />
        <KpiCard label={lang('Net weighed today', 'Uzito halisi leo')} value={figures.data?.net} />
        <KpiCard label={lang('All tickets', 'Tiketi zote')} value={figures.data?.all} />
      </KpiStrip>
      <TypeList
        type={TYPE.ticket}
        hasFullPager
        pageSize={PAGE_SIZES.find((size) => storedAs(size) === readStored(PAGE_SIZE_KEY)) ?? 10}
        onPageSize={(size) => writeStored(PAGE_SIZE_KEY, storedAs(size))}
        rowActions={decisionsOn}
        columns={[
          said('Ticket ID', {
            strong: true,
            nowrap: true,
            detail: ({ details }) => detailText(details, 'Invoice ref'),
          }),
          recordDateColumn(),
          said('Vehicle', { nowrap: true, detail: ({ details }) => detailText(details, 'Driver') }),
          said('Product', { phone: 'hidden', detail: ({ details }) => detailText(details, 'Destination') }),
          counted('Tare (kg)', NOT_ON_PHONE),
          counted('Gross (kg)', NOT_ON_PHONE),
          counted('Net (kg)', { strong: true }),
          approvalColumn(),
        ]}
      />
    </Screen>
  );
}
