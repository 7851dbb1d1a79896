/*
 * Shows who is behind on a sales contract and which vehicles are being repossessed. The cards and
 * the late list both pass the agreements through `lateAgreements`, so the count on the first card
 * and the rows below follow one rule. Amounts and days late come from `pos`, which is worked out
 * from the agreement for each cell, while repossession notices are records of their own with their
 * own list.
 */
import type { SalesAgreement } from '#contract/fleet/sales/sales-records.ts';
import { pos } from '#contract/fleet/sales/sales-rules.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { DerivedList } from '../../register/derived-list.tsx';
import { label } from '../../register/display.ts';
import { newAction, openRecord } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { listOf, rowsOf } from '../../register/records.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { ArrearsAging } from '../sales-charts.tsx';
import { lateAgreements, parRatio, salesArrears } from '../sales-figures.ts';
import { agreementLabel } from '../sales-words.ts';

export function View() {
  // Has no value until the agreements are loaded, and the cards then stay without one. An empty
  // array is truthy, so a business with no contracts gets real zeros instead of blanks.
  const all = listOf('sales_agreement').data;
  // The defaulted card filters all agreements by status and does not go through `lateAgreements`,
  // so it is not a share of the late count. In the repossession list, `needs` names the agreements
  // because `agreementLabel` has just an id to find the contract by. Its balance column shows the
  // figure stored on the notice, or 0 if there is none, and so differs from the balance in the
  // late list, which is calculated from the agreement as it stands now.
  return (
    <Screen
      title={TRADE.arrears()}
      mainAction={newAction('repossession', lang('Repossession notice', 'Notisi ya kurejesha chombo'))}
    >
      <Kpis
        cards={[
          {
            label: lang('Late contracts', 'Mikataba iliyochelewa'),
            value: all && lateAgreements(all).length,
            tone: 'warning',
          },
          { label: TRADE.arrears(), value: all && formatMoney(salesArrears(all)), tone: 'danger' },
          { label: 'PAR 30', value: all && `${parRatio(all, 30)}%` },
          {
            label: lang('Defaulted', 'Iliyokiukwa'),
            value: all?.filter(({ status }) => status === 'defaulted').length,
            tone: 'danger',
          },
        ]}
      />
      <DerivedList<SalesAgreement>
        heading={lang('Late contracts (wanaodaiwa)', 'Wanaodaiwa')}
        from={['sales_agreement']}
        rows={() => lateAgreements(rowsOf('sales_agreement'))}
        rowKey={(agreement) => agreement.agreementId}
        onRowClick={(agreement) => openRecord('sales_agreement', agreement.agreementId)}
        search={false}
        empty={lang('No contract is late.', 'Hakuna mkataba uliochelewa.')}
        columns={[
          textColumn(TRADE.contract(), (agreement) => agreement.agreementNumber, { nowrap: true, phone: 'hidden' }),
          textColumn(TRADE.buyer(), (agreement) => agreement.customerName, {
            strong: true,
            phone: 'title',
            // The buyer's telephone number sits under the name. The `phone` option of these
            // columns is something else: it sets how a column appears on a small screen, where the
            // contract number, guarantor and late fees are hidden and the name becomes the title.
            detail: (agreement) => formatPhone(agreement.customerPhone),
          }),
          textColumn(
            TRADE.guarantor(),
            (agreement) => dotted(agreement.guarantorName, formatPhone(agreement.guarantorPhone)),
            {
              phone: 'hidden',
            },
          ),
          numberColumn(lang('Days late', 'Siku za kuchelewa'), (agreement) => pos(agreement).daysPastDue),
          amountColumn(TRADE.arrears(), (agreement) => pos(agreement).arrearsAmount),
          amountColumn(TRADE.lateFees(), (agreement) => pos(agreement).penaltyOutstanding, { phone: 'hidden' }),
          amountColumn(WORDS.balance(), (agreement) => pos(agreement).balance),
          statusColumn(),
        ]}
      />
      <ArrearsAging />
      <RegisterList<'repossession'>
        type="repossession"
        needs={['sales_agreement']}
        heading={lang('Repossessions', 'Vyombo vinavyorejeshwa')}
        searchText={(notice) => notice.recoveredByName}
        emptyAction={false}
        empty={lang('No repossessions.', 'Hakuna chombo kinachorejeshwa.')}
        columns={[
          textColumn(lang('Notice', 'Notisi'), (notice) => notice.repossessionNumber, { strong: true }),
          textColumn(TRADE.contract(), (notice) => agreementLabel(notice.agreementId), { phone: 'double' }),
          textColumn(WORDS.reason(), (notice) => label(notice.reason)),
          dateColumn(lang('Notice date', 'Tarehe ya notisi'), (notice) => notice.noticeDate),
          amountColumn(lang('Balance then', 'Salio wakati huo'), (notice) => notice.balanceAtRepossession ?? 0),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
