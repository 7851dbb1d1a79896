/*
 * Shows how each payment gateway stands and lets an administrator configure it. The shared gateway
 * settings pass through mergedStates, so a gateway named among both the providers and the
 * credentials gets a single card. An empty result leads to NoGateways instead of the grid. The
 * same check on the current actor governs the button on a card, the button of the empty state and
 * the notice that tells others who does the setup.
 */
import { Landmark } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { GatewayState } from '#contract/payments/gateways.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { gatewaySettings } from '#features/payment-gateways/gateway-settings.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { gatewayName } from '../payment-labels.ts';
import { openGatewaySetupModal } from './gateway-setup.tsx';
import { gatewayIcon, gatewayLook, mergedStates } from './gateway-states.ts';

/**
 * In lower case, since the word stands in the middle of the status line, after "Mode: ".
 */
const modes = vocabulary<string>({
  sandbox: ['sandbox', 'majaribio'],
  live: ['live', 'matumizi halisi'],
});

/**
 * A function, so that the actor is read at each render. A constant would keep the answer from the
 * time the module loaded.
 */
const mayConfigure = () => isAdministrator(actor.value);

/**
 * The badge and the sentence share one look, so an active gateway has the badge "Active" and the
 * text "Status: active". They part when there is no status: the badge then says "Not Set" and the
 * text "not configured". The mode is added only if there is one.
 */
function GatewayCard({ provider, status, mode }: GatewayState) {
  const look = gatewayLook(status);
  return (
    <Card
      icon={gatewayIcon(provider)}
      title={gatewayName(provider)}
      actions={<Badge tone={look.tone}>{look.label}</Badge>}
    >
      <Row justify="between">
        <Text tone="neutral">
          {lang('Status: ', 'Hali: ') + (status ? look.label.toLowerCase() : lang('not configured', 'haijasanidiwa'))}
          {mode && lang(' · Mode: ', ' · Mazingira: ') + modes.label(mode)}
        </Text>
        {mayConfigure() && (
          <Button size="small" onClick={() => void openGatewaySetupModal(provider)}>
            {lang('Configure', 'Sanidi')}
          </Button>
        )}
      </Row>
    </Card>
  );
}

/**
 * Called without a provider, unlike on a card, so that the setup first asks which gateway is
 * meant. For anyone but an administrator `setUp` is false and no button is drawn.
 */
function NoGateways() {
  const setUp = mayConfigure() && (
    <Button variant="primary" onClick={() => void openGatewaySetupModal()}>
      {lang('Set up a gateway', 'Sanidi njia ya malipo')}
    </Button>
  );
  return (
    <EmptyState icon={Landmark} action={setUp}>
      {lang('No gateways configured.', 'Hakuna njia ya malipo iliyosanidiwa.')}
    </EmptyState>
  );
}

/**
 * An empty list and a failed load are kept apart: the first is an invitation to set up a gateway,
 * the second shows the `failed` text.
 */
export function View() {
  return (
    <Screen
      id="tab-gateways"
      title={lang('Gateways', 'Njia za malipo')}
      description={lang(
        'The services through which your customers pay by mobile money or card.',
        'Huduma ambazo wateja wako hulipia kwa simu au kadi.',
      )}
    >
      {!mayConfigure() && <AdministratorSetsUp />}
      <Loaded
        resource={partOf(gatewaySettings, mergedStates)}
        failed={lang('Failed to load gateway settings', 'Imeshindwa kupakia mipangilio ya njia za malipo')}
      >
        {(states) =>
          states.length === 0 ? (
            <NoGateways />
          ) : (
            <Grid>
              {states.map((state) => (
                <GatewayCard key={state.provider} {...state} />
              ))}
            </Grid>
          )
        }
      </Loaded>
    </Screen>
  );
}
