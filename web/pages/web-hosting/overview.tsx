/*
 * Sums up the member's hosting: counts of active services, active domains and unpaid invoices,
 * with short lists of the services and domains. The account is loaded first, and its outcome
 * decides the whole screen: a refusal shows whom to ask, another failure shows the general error,
 * and success shows the summary. Services, domains and invoices are separate shared resources, so
 * each tile and list waits for its own data.
 */
import { hasStatus } from '#contract/hosting/billing.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { account, domains, invoices, isPayable, serviceName, services } from './account.ts';

/**
 * Serves the tiles of both services and domains, since it needs nothing but a status. Of three
 * items with the statuses active, pending and active, it gives a value of 2.
 */
const activeCount = (held: { status?: string }[]) => ({
  value: held.filter((item) => hasStatus(item, 'active')).length,
});

/**
 * One line for either a service or a domain. The badge takes its words and its colour from the
 * same statusLook that the full lists use, so a status looks alike in both places.
 */
function Holding({ title, status }: { title?: string; status?: string }) {
  const { label, tone } = statusLook(status);
  return <Item title={title} trailing={<Badge tone={tone}>{label}</Badge>} />;
}

/**
 * Rendered inside the Loaded of the account, so the account can be read here without waiting for
 * it again.
 */
function Summary() {
  // A loaded account may still have no client, which is the case of a member who has not ordered
  // yet. That one fact drives both the notice with the way to the packages and the account tile,
  // so the two cannot disagree.
  const hasAccount = Boolean(account.data?.client);
  return (
    <>
      {!hasAccount && (
        <Notice
          tone="warning"
          actions={
            <Button size="small" onClick={() => showSection('buy')}>
              {lang('Browse packages', 'Angalia vifurushi')}
            </Button>
          }
        >
          {lang(
            "You haven't purchased hosting yet. Pick a package — your account will be created when your first order is placed.",
            'Bado hujanunua hosting. Chagua kifurushi — akaunti itaundwa ukiweka oda ya kwanza.',
          )}
        </Notice>
      )}
      <KpiStrip>
        <LoadedKpi label={lang('Active services', 'Huduma hai')} resource={services} figures={activeCount} />
        <LoadedKpi label={lang('Active domains', 'Vikoa hai')} resource={domains} figures={activeCount} />
        <LoadedKpi
          label={lang('Unpaid invoices', 'Ankara zisizolipwa')}
          resource={invoices}
          figures={(all) => ({ value: all.filter(isPayable).length })}
        />
        <KpiCard
          label={WORDS.account()}
          value={hasAccount ? lang('Active', 'Hai') : lang('Pending first order', 'Inasubiri oda ya kwanza')}
        />
      </KpiStrip>
      <Grid>
        <Card title={lang('Services', 'Huduma')}>
          <Loaded resource={services}>
            {(held) => (
              <ShortList most={5} empty={lang('No active services yet.', 'Bado hakuna huduma hai.')}>
                {held.map((service) => (
                  <Holding
                    key={service.id}
                    title={dotted(serviceName(service), service.domain)}
                    status={service.status}
                  />
                ))}
              </ShortList>
            )}
          </Loaded>
        </Card>
        <Card title={lang('Domains', 'Vikoa')}>
          <Loaded resource={domains}>
            {(held) => (
              <ShortList most={5} empty={lang('No active domains yet.', 'Bado hakuna vikoa hai.')}>
                {held.map((each) => (
                  <Holding key={each.id} title={each.domainname ?? each.domain} status={each.status} />
                ))}
              </ShortList>
            )}
          </Loaded>
        </Card>
      </Grid>
    </>
  );
}

/**
 * The refusal has to be sorted out before Loaded gets the resource, since Loaded is given one
 * general message for failures and would show a 403 as if loading had gone wrong.
 */
export function View() {
  const state = account.state.value;
  // The state is tested first because the failure is read from a failed state; 403 is the HTTP
  // status for a request the server understood but does not permit. A 500, for example, leaves
  // this false and goes on to Loaded.
  const isRefused = state.status === 'failed' && state.failure.status === 403;
  return (
    <Screen title={WORDS.overview()}>
      {isRefused ? (
        <Notice tone="warning">
          {lang(
            "You don't have permission to use Web Hosting. Ask an admin to grant you access.",
            'Huna ruhusa ya kutumia Hosting ya Tovuti. Mwombe msimamizi akupe ruhusa.',
          )}
        </Notice>
      ) : (
        <Loaded resource={account} failed={lang('Could not load your account', 'Imeshindwa kupakia akaunti yako')}>
          {() => <Summary />}
        </Loaded>
      )}
    </Screen>
  );
}
