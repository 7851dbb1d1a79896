/*
 * Shows what became of the coffee commercially: sales, cupping scores and the settlements that pay
 * farmers. A sale can be recorded before its price is known, and its row then offers a dialog to
 * add one. Money goes through moneyColumn on all the tabs that show it, so a role that sees no
 * prices gets the same tabs without those columns.
 */
import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { payoutsOf, SETTLEMENT } from '#contract/manufacturing/coffee/growers.ts';
import { PRICE_KEY } from '#contract/manufacturing/coffee/weight-chain.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { detailColumn, figureColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { netWorth, stageLabel } from '../frame/figures.ts';
import { tabName } from '../frame/tab-names.ts';
import { saleChannels } from '../frame/terms.ts';
import { mayRecord, seesPrices } from '../frame/works.ts';
import { batchColumn, moneyColumn, typePanel } from './record-panel.tsx';

/**
 * Two waits are chained: the inner one loads the dialog's code, the outer one lasts until
 * openSalePrice has finished. If no module comes back, nothing opens.
 */
async function priceSale(sale: ManufacturingAction): Promise<void> {
  await (await forDialog(import('../forms/price-dialog.tsx')))?.openSalePrice(sale);
}

/**
 * Shared by the price column and the Add Price action, so a price of 0 shows a dash and offers the
 * action from the same value.
 */
const priceOf = ({ details }: ManufacturingAction) => detailNumber(details, PRICE_KEY);

/**
 * All three conditions must hold: no price yet, a viewer who sees prices, and the right to record
 * a sale. Otherwise the list holds false, which the row menu accepts as no action.
 */
const pricing = (sale: ManufacturingAction) => [
  priceOf(sale) === 0 &&
    seesPrices() &&
    mayRecord('coffee-sale') && { label: lang('+ Add Price', '+ Weka Bei'), run: () => priceSale(sale) },
];

export function View() {
  // Binds a heading to a stored field for the settlement figures, which are read from the record
  // as they stand and not worked out again here.
  const amount = (header: string, key: string) => moneyColumn(header, ({ details }) => detailNumber(details, key));
  return (
    <RecordTabs
      title={tabName('coffee-sales')}
      panels={[
        typePanel(
          'coffee-sale',
          [
            detailColumn('Buyer', 'Mnunuzi', {
              strong: true,
              // A sale with no channel recorded is labelled as internal.
              detail: ({ details }) =>
                dotted(
                  saleChannels.label(detailText(details, 'Channel') || 'internal'),
                  stageLabel(detailText(details, 'Stage')),
                  detailText(details, 'Grade'),
                ),
            }),
            batchColumn(),
            figureColumn('Kg sold', 'Kilo zilizouzwa'),
            moneyColumn(lang('Price/kg', 'Bei/kg'), priceOf),
            moneyColumn(lang('Revenue', 'Mapato'), ({ details }) => netWorth(details, 'Kg sold')),
          ],
          { rowActions: pricing },
        ),
        typePanel('coffee-cupping', [
          batchColumn(),
          figureColumn('Score', 'Alama'),
          detailColumn('Cupper', 'Mwonjaji'),
          detailColumn('Flavour notes', 'Ladha', { phone: 'wide' }),
        ]),
        typePanel(SETTLEMENT, [
          batchColumn(),
          amount(lang('Sale Revenue', 'Mapato'), 'Sale revenue (TZS)'),
          amount(lang('Buyer Costs', 'Gharama'), 'Buyer costs (TZS)'),
          amount(lang('Buyer Margin', 'Faida'), 'Buyer margin (TZS)'),
          amount(lang('Payout Pool', 'Kiasi cha Malipo'), '_payoutPool'),
          textColumn(
            lang('Farmers Paid', 'Wakulima Waliolipwa'),
            ({ details }) =>
              payoutsOf(details)
                .map(({ farmer }) => farmer)
                .join(', '),
            { phone: 'wide' },
          ),
        ]),
      ]}
    />
  );
}
