/*
 * Opens the configuration dialog of a gateway, after letting the user pick one if the caller named
 * none that is known.
 */
import { GATEWAY_KEYS, type GatewayKey, GATEWAYS } from '#contract/payments/gateways.ts';
import { lang } from '#core/language.ts';
import { openPaymentConfigModal } from '#features/payment-gateways/gateway-dialog.tsx';
import { Tile } from '#ui/display/card.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { knownGateway } from '../payment-labels.ts';
import { gatewayIcon } from './gateway-states.ts';

/**
 * Gives the key of the tile that was clicked. Closing without a choice must give something falsy,
 * on which the caller stops.
 */
function chooseGateway() {
  return openDialog<GatewayKey>((close) => (
    <Dialog size="small" title={lang('Set up a gateway', 'Sanidi njia ya malipo')}>
      <Stack gap="small">
        {GATEWAY_KEYS.map((key) => (
          <Tile key={key} icon={gatewayIcon(key)} title={GATEWAYS[key].name} onClick={() => close(key)} />
        ))}
      </Stack>
    </Dialog>
  ));
}

export async function openGatewaySetupModal(provider?: string): Promise<void> {
  // A provider that is not in GATEWAY_KEYS counts as none given, so it too leads to the choice.
  const chosen = knownGateway(provider) ?? (await chooseGateway());
  if (chosen) await openPaymentConfigModal(chosen);
}
