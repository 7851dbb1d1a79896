/*
 * Shows the wholesale book in two tabs, one for prices and one for customers. The book is loaded
 * once here for both: the customers are passed down as a prop, while the price tab reads the
 * shared book itself. The inventory settings decide only the text around the tabs, so prices and
 * customers can be prepared while wholesale pricing is off.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { storedSettings } from '../catalog/inventory-data.ts';
import { wholesaleBook } from './wholesale-book.ts';
import { WholesaleCustomers } from './wholesale-customers.tsx';
import { WholesalePrices } from './wholesale-prices.tsx';

function SwitchedOffNote() {
  const open = (
    <Button size="small" onClick={() => showSection('settings')}>
      {lang('Open settings', 'Fungua mipangilio')}
    </Button>
  );
  return (
    <Notice actions={open}>
      {lang(
        'Wholesale pricing is off, so invoices and quotations still use retail prices.',
        'Bei ya jumla imezimwa, hivyo ankara na nukuu bado hutumia bei ya rejareja.',
      )}
    </Notice>
  );
}

export function View() {
  // Only the chosen tab is rendered. Leaving the price tab drops its selection and percent, but
  // typed prices stay, because they live in a module-level signal.
  const mode = useSignal<'prices' | 'customers'>('prices');
  // Undefined until the settings are loaded. The note tests for exactly false, so it does not
  // flash up while the setting is still unknown, and the description waits for true.
  const isOn = storedSettings.data?.wholesalePricing;
  // Read outside the loader because the tabs are drawn at once; their counts stay undefined until
  // the book arrives.
  const book = wholesaleBook.data;

  return (
    <Screen
      title={lang('Wholesale', 'Jumla')}
      description={
        isOn &&
        lang(
          'Invoices and quotations use these prices for wholesale customers.',
          'Ankara na nukuu hutumia bei hizi kwa wateja wa jumla.',
        )
      }
    >
      {isOn === false && <SwitchedOffNote />}
      <Tabs
        label={lang('Wholesale', 'Jumla')}
        value={mode.value}
        onChange={(chosen) => (mode.value = chosen)}
        options={[
          { value: 'prices', label: lang('Prices', 'Bei'), count: book?.prices.length },
          { value: 'customers', label: lang('Customers', 'Wateja'), count: book?.customers.length },
        ]}
      />
      <Loaded resource={wholesaleBook} failed={lang('Could not load wholesale.', 'Imeshindwa kupakia.')}>
        {({ customers }) =>
          mode.value === 'prices' ? <WholesalePrices /> : <WholesaleCustomers customers={customers} />
        }
      </Loaded>
    </Screen>
  );
}
