import { ExternalLink, Globe, Server } from 'lucide-preact';
import type { HostingService } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Grid, Row, Stack, Toolbar } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { mailboxIndex, registeredDomains, serviceLabel, services } from '../accounts/mailboxes.ts';
import { goToTab } from '../frame/navigation.ts';
import { accountDomain, servicesTab } from '../frame/view-state.ts';
import { clientAreaLabel } from '../settings/personal-rows.tsx';
import { loadService, openSso } from './hosting.ts';
import { controlPanelLabel, StatusBadge, WhenHomeLoaded } from './service-pieces.tsx';

const renewsLabel = () => lang('Renews', 'Huhuishwa');

function ServiceCard({ service }: { service: HostingService }) {
  const { id, name, status, nextDueDate } = service;
  const mailboxesLabel = lang('Mailboxes', 'Masanduku');

  function showMailboxes() {
    goToTab('accounts');
    accountDomain.value = '';
    return loadService(id);
  }

  return (
    <Card icon={Server} title={serviceLabel(service)} description={name}>
      <Facts
        facts={[
          { label: WORDS.status(), value: <StatusBadge status={status} /> },
          { label: mailboxesLabel, value: mailboxIndex.value.get(id)?.length },
          { label: renewsLabel(), value: nextDueDate && formatCalendarDate(nextDueDate) },
        ]}
      />
      <Row>
        <Button onClick={showMailboxes}>{mailboxesLabel}</Button>
        <Button icon={ExternalLink} onClick={() => openSso('cpanel', id)}>
          {controlPanelLabel()}
        </Button>
        <Button icon={ExternalLink} onClick={() => openSso('webmail', id)}>
          Webmail
        </Button>
      </Row>
    </Card>
  );
}

function Domains() {
  return (
    <Card>
      <ShortList
        most={Infinity}
        empty={lang('No domain is registered with this account.', 'Hakuna kikoa kilichosajiliwa kwa akaunti hii.')}
      >
        {registeredDomains.value.map(({ domain, status, expiryDate }) => (
          <Item
            key={domain}
            leading={<IconBox icon={Globe} />}
            title={domain}
            detail={expiryDate && `${renewsLabel()} ${formatCalendarDate(expiryDate)}`}
            trailing={<StatusBadge status={status} />}
          />
        ))}
      </ShortList>
    </Card>
  );
}

export function ServicesPage() {
  const clientArea = (
    <Button icon={ExternalLink} onClick={() => openSso('clientarea')}>
      {clientAreaLabel()}
    </Button>
  );
  return (
    <WhenHomeLoaded>
      <Stack>
        <Toolbar actions={clientArea}>
          <Segmented
            label={lang('Services', 'Huduma')}
            value={servicesTab.value}
            onChange={(half) => (servicesTab.value = half)}
            options={[
              { value: 'hosting', label: lang('Hosting', 'Hosting'), count: services.value.length },
              { value: 'domains', label: lang('Domains', 'Vikoa'), count: registeredDomains.value.length },
            ]}
          />
        </Toolbar>
        {servicesTab.value === 'domains' ? (
          <Domains />
        ) : (
          <Grid>
            {services.value.map((service) => (
              <ServiceCard key={service.id} service={service} />
            ))}
          </Grid>
        )}
      </Stack>
    </WhenHomeLoaded>
  );
}
