/*
 * Stands between a page and its records: it passes the props on to `Screen` unless the billing
 * system is known to be unconnected. In that case an administrator gets a button to the settings
 * section, and others get the notice that an administrator does the setup.
 */
import { Plug } from 'lucide-preact';
import type { ComponentProps } from 'preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { actor } from '#core/session/session-store.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { isUnconnected } from './connector.ts';

/** A screen that shows the billing system's records. Until one is connected, it offers that step and nothing else. */
export function ConnectedScreen(props: ComponentProps<typeof Screen>) {
  // Also taken while the status is still unknown, so the page can show first and give way to the
  // prompt once the status arrives.
  if (!isUnconnected()) return <Screen {...props} />;
  // Takes over only the id and the title. The caller's children are not mounted, so their own
  // effects do not run.
  return (
    <Screen id={props.id} title={props.title}>
      <Card>
        <EmptyState
          icon={Plug}
          title={lang('Waiting for configuration', 'Inasubiri usanidi')}
          action={
            isAdministrator(actor.value) ? (
              <Button variant="primary" onClick={() => showSection('settings')}>
                {lang('Connect WHMCS', 'Unganisha WHMCS')}
              </Button>
            ) : (
              <AdministratorSetsUp />
            )
          }
        >
          {lang(
            'Connect your WHMCS first. Its clients, orders and invoices then show here.',
            'Unganisha WHMCS yako kwanza. Wateja, oda na ankara zake zitaonekana hapa.',
          )}
        </EmptyState>
      </Card>
    </Screen>
  );
}
