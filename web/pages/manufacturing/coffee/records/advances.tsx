/*
 * Shows what growers have contracted, received in advance and delivered. The first tab is a ledger
 * with one row per farmer, derived by growerLedger from farming and delivery records together. The
 * other tabs list single records of one type each: contracts, advances and field visits. Whether
 * the ledger's money columns appear depends on seesPrices.
 */
import { detailNumber } from '#contract/manufacturing/action.ts';
import { DELIVERY_TYPES, FARMING_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import { ADVANCE, isGrant } from '#contract/manufacturing/coffee/growers.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { detailColumn, figureColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { growerLedger } from '../frame/roll-ups.ts';
import { tabName } from '../frame/tab-names.ts';
import { HEADS, recoveryBases } from '../frame/terms.ts';
import { seesPrices } from '../frame/works.ts';
import { moneyColumn, typePanel } from './record-panel.tsx';

/**
 * Deliveries are read along with the farming records because the ledger sets delivered kilograms
 * beside contracted ones. Defined at module level, so re-rendering the ledger does not create a
 * new source.
 */
const growers = readFrom([...FARMING_TYPES, ...DELIVERY_TYPES], growerLedger);

/**
 * Derived from what growerLedger returns, so a field renamed there shows up as a type error in the
 * columns here.
 */
type Grower = ReturnType<typeof growerLedger>[number];

function GrowerLedger() {
  // Gives false instead of a column when the user may not see prices, so the header and the total
  // go along with the amounts. The check runs on every render.
  const money = (header: string, value: (grower: Grower) => number) =>
    seesPrices() && numberColumn(header, value, { format: (amount) => moneyText(amount), total: true });
  // The farmer is the row key, which relies on growerLedger returning each farmer once.
  return (
    <RecordList<Grower>
      source={growers}
      rowKey={({ farmer }) => farmer}
      empty={lang('No contracts yet.', 'Bado hakuna mikataba.')}
      columns={[
        textColumn(HEADS.farmer(), ({ farmer }) => farmer, {
          strong: true,
          // A farmer with several contracts still takes one row; the references are listed under
          // the name, as in "A1, B2".
          detail: ({ contracts }) => contracts.join(', '),
        }),
        numberColumn(lang('Contracted kg', 'Kilo za mkataba'), ({ contracted }) => contracted, { total: true }),
        numberColumn(lang('Delivered kg', 'Kilo zilizoletwa'), ({ deliveredKg }) => deliveredKg, { total: true }),
        money(lang('Contract value', 'Thamani ya mkataba'), ({ contractValue }) => contractValue),
        money(lang('Advanced', 'Mikopo'), ({ advanced }) => advanced),
        money(lang('Recoverable', 'Ya kurejeshwa'), ({ recoverable }) => recoverable),
        numberColumn(lang('Visits', 'Ziara'), ({ visits }) => visits, {
          // Puts the date of the latest visit under the number of visits.
          detail: ({ lastVisit }) => formatCalendarDate(lastVisit),
        }),
      ]}
    />
  );
}

export function View() {
  // These two columns are reused by several panels below. They are built inside View, not at
  // module level, so that their headers are made again on each render.
  const farmer = detailColumn('Farmer', 'Mkulima', { strong: true });
  const contract = detailColumn('Contract ref', 'Mkataba');
  // The ledger panel is written out by hand because its rows are growers, not records of one type;
  // the others go through typePanel. In the advances panel the recovery badge has just two
  // outcomes: isGrant gives 'grant', and any other advance shows as 'deduct-at-delivery'.
  return (
    <RecordTabs
      title={tabName('coffee-advances')}
      panels={[
        {
          id: 'ledger',
          label: lang('Grower ledger', 'Leja ya wakulima'),
          form: { flow: 'coffee-farm-contract', label: lang('New contract', 'Mkataba mpya') },
          content: <GrowerLedger />,
        },
        typePanel('coffee-farm-contract', [
          farmer,
          contract,
          detailColumn('Plot', 'Shamba'),
          detailColumn('Season', 'Msimu'),
          figureColumn('Expected yield (kg)', 'Mavuno (kg)'),
          moneyColumn(HEADS.value(), ({ details }) => detailNumber(details, 'Contract value (TZS)')),
        ]),
        typePanel(ADVANCE, [
          farmer,
          detailColumn('Given as', 'Kilichotolewa'),
          contract,
          moneyColumn(WORDS.amount(), ({ details }) => detailNumber(details, 'Amount (TZS)')),
          badgeColumn(lang('Recovery', 'Urejeshaji'), ({ details }) =>
            recoveryBases.look(isGrant(details) ? 'grant' : 'deduct-at-delivery'),
          ),
        ]),
        typePanel('coffee-field-visit', [
          farmer,
          detailColumn('Officer', 'Afisa'),
          detailColumn('Findings', 'Yaliyoonekana', { phone: 'wide' }),
          detailColumn('Advice', 'Ushauri', { phone: 'wide' }),
        ]),
      ]}
    />
  );
}
