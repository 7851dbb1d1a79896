import { formatCalendarDate } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { Screen } from '#ui/screen.tsx';
import { toast } from '#ui/toast.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
import { PaymentList } from './payment-list.tsx';

async function viewPaidDocument(invoiceId: string) {
  const [found, { openDocumentDetail }] = await Promise.all([
    fetchDocument(invoiceId),
    import('../documents/document-detail.tsx'),
  ]);
  if (!found.ok) return toast(failureText(found), 'error');
  void openDocumentDetail(found.data, ({ customerName, issueDate }) => ({
    id: 'paidDocumentModal',
    facts: [
      { label: lang('Supplier', 'Msambazaji'), value: customerName },
      { label: lang('Date', 'Tarehe'), value: formatCalendarDate(issueDate) },
    ],
  }));
}

export function View() {
  const title = lang('Payments Made', 'Malipo Yaliyofanywa');
  return (
    <Screen id="tab-payments-made" title={title}>
      <PaymentList
        direction="out"
        label={title}
        partyHeader={lang('Supplier', 'Msambazaji')}
        documentHeader={lang('Bill #', 'Bili')}
        searchId="pmSearchFilter"
        empty={lang('No payments made yet.', 'Bado hakuna malipo yaliyofanywa.')}
        viewDocument={viewPaidDocument}
      />
    </Screen>
  );
}
