/*
 * Shows suppliers a page of four tabs that only inform: it makes no request and lists no orders or
 * payments of its own. The chosen tab lives in a signal of the module, which VendorPage hands to
 * PortalTabs. The button on the overview and callers outside the component change that same signal
 * through switchToSubmitTab.
 */
import { signal } from '@preact/signals';
import { Banknote, ClipboardList, House, Send } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { PortalTabs } from '#shell/portal/portal-frame.tsx';
import { VisitorPage } from '#shell/portal/visitor-page.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Row } from '#ui/screen/layout.tsx';

/**
 * Kept outside the component so that the tab can be switched without a reference to the rendered
 * page. The value has to be the id of one of the tabs in VendorPage.
 */
const openTab = signal('overview');
/**
 * The word submit must match the id of the last tab. Rename both together.
 */
export const switchToSubmitTab = () => void (openTab.value = 'submit');

/**
 * The panel of the submit tab. It sends nothing: it says where an invoice should go and what has
 * to be on it.
 */
function Submitting() {
  return (
    <>
      <Notice tone="warning">
        {lang(
          'This page does not send invoices. Send yours to the person who placed the order.',
          'Ukurasa huu hautumi ankara. Tuma yako kwa aliyeagiza.',
        )}
      </Notice>
      <Card title={lang('What your invoice needs', 'Ankara yako iwe na nini')}>
        <ItemList>
          <Item title={lang('The purchase order’s number', 'Namba ya oda ya manunuzi')} />
          <Item title={lang('Your TIN, and your VRN if you charge VAT', 'TIN yako, na VRN kama unatoza VAT')} />
          <Item
            title={lang(
              'The signed delivery note and the fiscal receipt',
              'Hati ya kupokea iliyosainiwa na risiti ya TRA',
            )}
          />
          <Item title={lang('Your bank or mobile-money details', 'Taarifa zako za benki au za simu')} />
        </ItemList>
      </Card>
    </>
  );
}

export function VendorPage() {
  const title = lang('Supplier Portal', 'Portal ya Wasambazaji');
  const submit = lang('Submit an invoice', 'Wasilisha ankara');
  // Each of these texts serves twice, as the label of a tab and as the title of the card inside
  // it.
  const [orders, payments] = [lang('Purchase orders', 'Oda za manunuzi'), lang('Payments', 'Malipo')];
  const overview = (
    <Card title={lang('Supplying a business that uses Vexla', 'Kusambaza kwa biashara inayotumia Vexla')}>
      <p>
        {lang(
          'How orders reach you, how to invoice them and how you are paid.',
          'Jinsi oda zinavyokufikia, jinsi ya kutoa ankara na jinsi unavyolipwa.',
        )}
      </p>
      <Row>
        <Button variant="primary" onClick={switchToSubmitTab}>
          {submit}
        </Button>
      </Row>
    </Card>
  );
  const aboutOrders = lang(
    'The buyer sends each order to you directly. Orders are not listed here.',
    'Mnunuzi hukutumia kila oda moja kwa moja. Oda haziorodheshwi hapa.',
  );
  const aboutPayments = lang(
    'Payments are not listed here. Ask the buyer’s accounts office for a statement.',
    'Malipo hayaorodheshwi hapa. Omba taarifa kwa ofisi ya hesabu ya mnunuzi.',
  );
  // PortalTabs gets the signal itself rather than its current value, so the tabs and
  // switchToSubmitTab work on one shared state.
  return (
    <VisitorPage title={title}>
      <PortalTabs
        label={title}
        chosen={openTab}
        tabs={[
          { id: 'overview', icon: House, label: WORDS.overview(), panel: overview },
          {
            id: 'orders',
            icon: ClipboardList,
            label: orders,
            panel: (
              <Card title={orders}>
                <p>{aboutOrders}</p>
              </Card>
            ),
          },
          {
            id: 'payments',
            icon: Banknote,
            label: payments,
            panel: (
              <Card title={payments}>
                <p>{aboutPayments}</p>
              </Card>
            ),
          },
          { id: 'submit', icon: Send, label: submit, panel: <Submitting /> },
        ]}
      />
    </VisitorPage>
  );
}
