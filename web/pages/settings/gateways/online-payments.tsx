/*
 * Shows the gateway list with its switches inside `WithSettings`, so that they are drawn only
 * after the tenant settings have been read and don't start from a guessed value.
 */
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { WithSettings } from '../frame/settings-form.tsx';
import { GatewayList } from './gateway-list.tsx';

export function View() {
  return (
    <Screen
      narrow
      title={lang('Online Payments', 'Malipo ya Mtandaoni')}
      description={lang(
        'Connect a gateway, then switch it on for your invoices.',
        'Unganisha njia ya malipo, kisha iwashe kwa ankara zako.',
      )}
    >
      <WithSettings>{() => <GatewayList switchPrefix="online-payments" />}</WithSettings>
    </Screen>
  );
}
