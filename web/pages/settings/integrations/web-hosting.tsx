/*
 * Shows the company's hosting account in two ways: a card with the number of domains, and a hint
 * that names the first one and can also be placed elsewhere. Both read through `hostedDomains` and
 * draw nothing without a provisioned account.
 */
import { Server } from 'lucide-preact';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { companyData } from '#core/session/company-data.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';

const hostingAccount = companyData.resource('GET /web-hosting/settings/integrations');

/** Most companies have no hosting account, and are refused: that is no failure to show. */
function hostedDomains() {
  const account = hostingAccount.data;
  // Undefined and an empty list differ: undefined hides the card, while a provisioned account
  // without domains still shows as connected.
  return account?.provisioned ? (account.domains ?? []) : undefined;
}

function connectedText(count: number): string {
  if (count === 0) return lang('Connected', 'Imeunganishwa');
  // Swahili changes the noun itself: 1 gives 'kikoa 1' and 3 gives 'vikoa 3'.
  return lang(`Connected · ${counted(count, 'domain')}`, `Imeunganishwa · ${count === 1 ? 'kikoa' : 'vikoa'} ${count}`);
}

export function WebHostingCard() {
  const domains = hostedDomains();
  if (!domains) return null;
  return (
    <Card
      icon={Server}
      title={lang('Web hosting', 'Hosting ya tovuti')}
      actions={<Badge tone="success">{connectedText(domains.length)}</Badge>}
    >
      <HostedDomainHint />
    </Card>
  );
}

export function HostedDomainHint() {
  // An account without domains ends here too, which leaves its card with a badge but no hint.
  const domain = hostedDomains()?.[0]?.domain;
  if (!domain) return null;
  const link = (
    <LinkButton size="small" href={moduleLink('web-hosting')}>
      {lang('Manage DNS records', 'Dhibiti rekodi za DNS')}
    </LinkButton>
  );
  return <Notice actions={link}>{lang(`${domain} is hosted with us.`, `${domain} kipo kwenye hosting yetu.`)}</Notice>;
}
