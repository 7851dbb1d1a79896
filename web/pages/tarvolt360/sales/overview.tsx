/*
 * Draws the main sales screen: key figures on top, then the worklist, status boards and charts
 * beside short lists of stock and receipts. The panels work out their content from the records
 * each time they are drawn and keep nothing of their own. They sit inside `WithRecords`, which
 * names the three record types they read, while the key figures stand outside it because
 * `salesCards` copes with lists that have no data yet.
 */
import { isForSale, salesVehicleTitle } from '#contract/fleet/sales/sales-rules.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Card } from '#ui/display/card.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { newAction } from '../register/openers.ts';
import { Kpis, RecordLines, StatusBoard } from '../register/panels.tsx';
import { findRecord, rowsOf } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';
import { Worklist } from './collections/worklist.tsx';
import { salesCards } from './sales-cards.ts';
import { ArrearsAging, CollectedByMonth } from './sales-charts.tsx';
import { newestReceiptsFirst } from './sales-words.ts';

function StockAvailable() {
  // Filters before cutting to eight. The other way round, if five of the first eight rows were not
  // for sale, the card would show three units even with more in stock.
  const units = rowsOf('sales_vehicle').filter(isForSale).slice(0, 8);
  return (
    <Card title={lang('Stock available', 'Stoki iliyopo')}>
      <RecordLines
        empty={lang('No units in stock.', 'Hakuna chombo kwenye stoki.')}
        lines={units.map((unit) => ({
          type: 'sales_vehicle',
          id: unit.salesVehicleId,
          text: salesVehicleTitle(unit),
          detail: formatMoney(unit.cashPrice),
        }))}
      />
    </Card>
  );
}

function LatestReceipts() {
  // Only posted receipts compete for the six places. If the newest three of ten are not posted,
  // the six newest of the other seven are listed. A receipt whose contract cannot be found still
  // gets a line, with a dash for the name.
  const latest = newestReceiptsFirst(rowsOf('sales_payment').filter(({ status }) => status === 'posted')).slice(0, 6);
  return (
    <Card title={lang('Latest receipts', 'Risiti za karibuni')}>
      <RecordLines
        empty={lang('No receipts yet.', 'Bado hakuna risiti.')}
        lines={latest.map(({ paymentId, receiptNumber, agreementId, amount }) => ({
          type: 'sales_payment',
          id: paymentId,
          text: findRecord('sales_agreement', agreementId)?.customerName ?? '-',
          detail: dotted(receiptNumber, formatMoney(amount)),
        }))}
      />
    </Card>
  );
}

/**
 * The content of `WithRecords` is passed as a function, so the `rowsOf` calls for the status
 * boards run when it is called and not while this screen is being put together. Those boards take
 * all rows, cancelled contracts included, unlike the filtered lists beside them. The names given
 * to `newAction` are keys of `forms`.
 */
export function View() {
  return (
    <Screen
      title={lang('Vehicle sales', 'Mauzo ya magari')}
      description={lang('Stock, contracts, collections and arrears', 'Stoki, mikataba, makusanyo na malimbikizo')}
      mainAction={newAction('salesPayment', TRADE.receivePayment())}
      moreActions={[newAction('salesAgreement', TRADE.sellOnContract())]}
    >
      <div class="vxmh-repeat">
        <Kpis cards={salesCards()} />
      </div>
      <WithRecords types={['sales_agreement', 'sales_vehicle', 'sales_payment']}>
        {() => (
          <Grid columns="main-side" align="start">
            <Stack>
              <Worklist heading={lang('Collect today (marejesho ya leo)', 'Marejesho ya leo')} />
              <Card title={lang('Contracts', 'Mikataba')}>
                <Grid align="start">
                  <StatusBoard
                    title={lang('Contract status', 'Hali ya mikataba')}
                    records={rowsOf('sales_agreement')}
                  />
                  <StatusBoard title={lang('Stock', 'Stoki')} records={rowsOf('sales_vehicle')} />
                </Grid>
              </Card>
              <CollectedByMonth />
            </Stack>
            <Stack>
              <StockAvailable />
              <ArrearsAging />
              <LatestReceipts />
            </Stack>
          </Grid>
        )}
      </WithRecords>
    </Screen>
  );
}
