/*
 * Lists buyers, one row for each entry that salesBuyers derives from the sales agreements; no
 * separate buyer record is read here. The list names sales_agreement as its source and builds its
 * rows from those records. Name, phone, NIDA and guarantor are read from an entry's first
 * agreement, while a click opens its last one. Adding a buyer therefore means selling on contract,
 * which is what the main action starts.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { DerivedList } from '../../register/derived-list.tsx';
import { newAction, openRecord } from '../../register/openers.ts';
import { rowsOf } from '../../register/records.ts';
import { TRADE } from '../../register/trade-words.ts';
import { salesBuyers } from '../sales-figures.ts';

/**
 * Taken from what salesBuyers returns, so a field renamed there shows up as a type error in the
 * columns below.
 */
type Buyer = ReturnType<typeof salesBuyers>[number];

/**
 * The agreements are reversed with toReversed, which copies, so the array that rowsOf returned
 * keeps its own order.
 */
export function View() {
  return (
    <Screen
      title={lang('Buyers (wanunuzi)', 'Wanunuzi')}
      mainAction={newAction('salesAgreement', lang('New buyer & contract', 'Mnunuzi na mkataba mpya'))}
    >
      <DerivedList<Buyer>
        from={['sales_agreement']}
        rows={() => salesBuyers(rowsOf('sales_agreement').toReversed())}
        rowKey={(buyer) => buyer.key}
        onRowClick={({ last }) => openRecord('sales_agreement', last.agreementId)}
        search={lang('Search buyer, phone, NIDA, guarantor…', 'Tafuta mnunuzi, simu, NIDA, mdhamini…')}
        empty={lang(
          'No buyers yet. A buyer is added when you sell on contract.',
          'Bado hakuna wanunuzi. Mnunuzi huongezwa unapouza kwa mkataba.',
        )}
        columns={[
          textColumn(TRADE.buyer(), ({ first }) => first.customerName, { strong: true }),
          phoneColumn(({ first }) => first.customerPhone),
          textColumn('NIDA', ({ first }) => first.customerNationalId, { phone: 'hidden' }),
          textColumn(TRADE.guarantor(), ({ first }) => first.guarantorName, { phone: 'hidden' }),
          numberColumn(lang('Contracts', 'Mikataba'), (buyer) => buyer.contracts, { phone: 'hidden' }),
          amountColumn(WORDS.balance(), (buyer) => buyer.balance),
          numberColumn(lang('Worst days late', 'Siku nyingi za kuchelewa'), (buyer) => buyer.worstDaysLate),
        ]}
      />
    </Screen>
  );
}
