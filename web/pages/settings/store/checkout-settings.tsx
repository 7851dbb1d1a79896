/*
 * Draws the checkout page of the online store: the payment gateways first, then two settings
 * described as data in CHECKOUT_FIELDS. WithSettings wraps both parts, and DeclaredSettings turns
 * the descriptions into fields.
 */
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { type DeclaredField, DeclaredSettings } from '../frame/declared-settings.tsx';
import { WithSettings } from '../frame/settings-form.tsx';
import { GatewayList } from '../gateways/gateway-list.tsx';

/**
 * The key identifies the stored setting, so renaming one would cut it off from values saved
 * earlier.
 */
const CHECKOUT_FIELDS: DeclaredField[] = [
  {
    key: 'ec-checkout-cash-on-delivery',
    kind: 'switch',
    // A function, so the language is looked up when the label is drawn and not once when the
    // module loads.
    label: () => lang('Accept cash on delivery', 'Pokea malipo wakati wa kufikisha'),
  },
  {
    key: 'ec-checkout-note',
    kind: 'paragraph',
    label: () => lang('Note shown at checkout', 'Ujumbe wakati wa kulipa'),
  },
];

export function View() {
  return (
    <Screen
      narrow
      title={lang('Checkout', 'Malipo ya Duka')}
      description={lang(
        'How shoppers pay in your online store.',
        'Jinsi wanunuzi wanavyolipa kwenye duka lako la mtandaoni.',
      )}
    >
      <WithSettings>
        {() => (
          <>
            <GatewayList switchPrefix="ec-checkout" />
            <DeclaredSettings fields={CHECKOUT_FIELDS} />
          </>
        )}
      </WithSettings>
    </Screen>
  );
}
