/*
 * Shows one card per video service, where an account can be connected or disconnected. The cards
 * come from PROVIDERS, while the state inside each one comes from the shared connections resource,
 * which ProviderStatus reads. The page passes that same resource to useFresh and holds no state of
 * its own.
 */
import { Video } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Card } from '#ui/display/card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { connections, PROVIDERS, ProviderStatus } from './video-connections.tsx';

export function View() {
  useFresh(connections);
  return (
    <Screen
      id="rec-view-connections"
      title={lang('Zoom & Meet', 'Zoom na Meet')}
      description={lang(
        'Connect an account once, and every online interview gets its own meeting link.',
        'Unganisha akaunti mara moja, na kila usaili wa mtandaoni utapata kiungo chake.',
      )}
    >
      <Grid align="start">
        {PROVIDERS.map((provider) => (
          <Card key={provider.key} title={provider.name} icon={Video}>
            <ProviderStatus
              id={`conn-status-${provider.key}`}
              provider={provider}
              signingIn={lang('Opening sign-in…', 'Inafungua ukurasa wa kuingia…')}
            />
          </Card>
        ))}
      </Grid>
    </Screen>
  );
}
