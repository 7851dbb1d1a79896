/*
 * Lists the payment gateways in one card, with a row for each of `GATEWAY_KEYS`, once the gateway
 * settings have loaded. A row's state is taken from those settings and decides both its badge and
 * whether its switch can be used. The configure button opens the dialog for that gateway whatever
 * the state is.
 */
import { CreditCard } from 'lucide-preact';
import {
  GATEWAY_KEYS,
  type GatewayKey,
  GATEWAYS,
  type GatewayState,
  gatewayStateOf,
  isGatewayConnected,
} from '#contract/payments/gateways.ts';
import { lang } from '#core/language.ts';
import { openPaymentConfigModal } from '#features/payment-gateways/gateway-dialog.tsx';
import { gatewaySettings } from '#features/payment-gateways/gateway-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { SettingSwitch } from '../frame/setting-switch.tsx';

/**
 * Connected is tested through the same helper that enables the switch, so the badge and the switch
 * agree.
 */
function statusLook(status: string | undefined): BadgeLook {
  if (isGatewayConnected(status)) return { label: lang('✓ Connected', '✓ Imeunganishwa'), tone: 'success' };
  if (status === 'failed') return { label: lang('Verification failed', 'Imeshindwa kuthibitisha'), tone: 'danger' };
  // Another non-empty status, say 'pending', reads as not verified. Undefined or an empty text
  // reads as not configured and gets no tone.
  return status
    ? { label: lang('Not verified', 'Haijathibitishwa'), tone: 'warning' }
    : { label: lang('Not configured', 'Haijasanidiwa') };
}

/** With `switchPrefix`, each gateway has a switch under that key, usable once the gateway is connected. */
export function GatewayList({ switchPrefix }: { switchPrefix?: string }) {
  // `state` may be undefined. The row is still drawn, so that the gateway can be configured for
  // the first time.
  function row(provider: GatewayKey, state: GatewayState | undefined) {
    const { name } = GATEWAYS[provider];
    const { label, tone } = statusLook(state?.status);
    const isConnected = isGatewayConnected(state?.status);
    // With the prefix 'online-payments', a provider key `x` is switched under `online-payments-x`,
    // and is off until a value has been stored. Without a prefix only the button is left.
    const controls = (
      <Row justify="end">
        {switchPrefix && (
          <SettingSwitch settingKey={`${switchPrefix}-${provider}`} name={name} disabled={!isConnected} />
        )}
        <Button id={`${provider}-config-btn`} size="small" onClick={() => void openPaymentConfigModal(provider)}>
          {lang('Configure', 'Sanidi')}
        </Button>
      </Row>
    );
    const detail = (
      <Row gap="tight">
        <Badge tone={tone}>{label}</Badge>
        {state?.mode === 'sandbox' && <Badge tone="info">{lang('Sandbox', 'Majaribio')}</Badge>}
      </Row>
    );
    return <Item key={provider} title={name} detail={detail} trailing={controls} />;
  }

  return (
    <Card
      icon={CreditCard}
      title={lang('Payment gateways', 'Njia za malipo')}
      description={lang(
        'Collect mobile money and card payments into your own account.',
        'Pokea malipo ya simu na kadi kwenye akaunti yako.',
      )}
    >
      <Loaded
        resource={gatewaySettings}
        failed={lang('Could not load the gateways.', 'Imeshindwa kupakia njia za malipo.')}
      >
        {(settings) => (
          <ItemList>{GATEWAY_KEYS.map((provider) => row(provider, gatewayStateOf(settings, provider)))}</ItemList>
        )}
      </Loaded>
    </Card>
  );
}
