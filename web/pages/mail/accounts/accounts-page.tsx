/*
 * Lists the known mailboxes in one card per domain, with search, filters, storage use and a menu
 * for each. Addresses pass through the service, domain and text filters in turn before they are
 * grouped. The service and domain choices live in shared signals outside the component, while the
 * query is local to it. Creating a mailbox and filtering by service apply just when hosting is
 * shown.
 */
import { Plus } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { domainOf, sameMailbox } from '#contract/mail/account.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Card } from '#ui/display/card.tsx';
import { ItemList } from '#ui/display/item-list.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Stack, Toolbar } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { accountDomain } from '../frame/view-state.ts';
import { loadService, showHosting } from '../services/hosting.ts';
import { WhenHomeLoaded } from '../services/service-pieces.tsx';
import { createMailboxLabel, openCreateSheet } from './create-sheet.tsx';
import { addAccountLabel, openExternalSheet } from './external-sheet.tsx';
import { mailboxActions, openInboxOf } from './mailbox-actions.ts';
import { MailboxRow, matchesQuery, NoMatchingAccounts, searchAccountsLabel } from './mailbox-row.tsx';
import {
  addressOf,
  allKnownMailboxes,
  clusterByDomain,
  externalAccountFor,
  mailboxIndex,
  selectedServiceId,
  serviceDomains,
  serviceIdForMailbox,
  serviceOptions,
  services,
} from './mailboxes.ts';

/**
 * Looks in the index of the selected service alone, so an address that is not listed there gets no
 * note.
 */
function usageOf(address: string): string | undefined {
  const rows = mailboxIndex.value.get(selectedServiceId.value ?? 0);
  // The empty object covers both a service without an index entry and an address without a row;
  // either way `usedBytes` comes out undefined.
  const { usedBytes, quotaMb } = rows?.find((row) => sameMailbox(addressOf(row), address)) ?? {};
  // Tests for undefined and not for falsiness, so a mailbox with 0 bytes used still gets its note.
  if (usedBytes === undefined) return undefined;
  const used = formatFileSize(usedBytes);
  // A missing or zero quota leaves just the used size. With a quota of 500 the English note ends
  // in "of 500 MB".
  return quotaMb ? lang(`${used} of ${quotaMb} MB`, `${used} kati ya MB ${quotaMb}`) : used;
}

function ServiceFilters() {
  const domains = [{ value: '', label: lang('All domains', 'Vikoa vyote') }, ...serviceDomains.value];
  function chooseService(id: number) {
    // Cleared before the load because the chosen domain may not exist in the new service, and
    // keeping it would then hide that service's mailboxes.
    accountDomain.value = '';
    void loadService(id);
  }
  // Each filter appears once there are at least two real choices. The added "All domains" entry is
  // not counted, since the test uses `serviceDomains` itself.
  return (
    <>
      {services.value.length > 1 && (
        <SelectField
          aria-label={lang('Service', 'Huduma')}
          options={serviceOptions()}
          value={selectedServiceId.value ?? 0}
          onChange={chooseService}
        />
      )}
      {serviceDomains.value.length > 1 && (
        <SelectField aria-label={lang('Domain', 'Kikoa')} options={domains} field={accountDomain} />
      )}
    </>
  );
}

export function AccountsPage() {
  const [query, setQuery] = useState('');
  // Without hosting all addresses pass. With it, external accounts stay visible under whichever
  // service is selected, and other mailboxes must belong to that service.
  const isOfService = (address: string) =>
    !showHosting() || !!externalAccountFor(address) || serviceIdForMailbox(address) === selectedServiceId.value;
  // An empty choice means all domains. Just the chosen domain is lower-cased here, so a match
  // relies on `domainOf` giving lower case.
  const isOfDomain = (address: string) =>
    !accountDomain.value || domainOf(address) === accountDomain.value.toLowerCase();
  const shown = allKnownMailboxes.value.filter(isOfService).filter(isOfDomain).filter(matchesQuery(query));
  const actions = (
    <>
      <Button onClick={() => void openExternalSheet()}>{addAccountLabel()}</Button>
      {showHosting() && (
        <Button variant="primary" icon={Plus} onClick={() => void openCreateSheet()}>
          {createMailboxLabel()}
        </Button>
      )}
    </>
  );
  // Grouping works on the filtered list, so a domain with no remaining mailbox gets no card.
  // Unlike the switcher's notice, the one here appears whenever nothing is shown, even without a
  // query.
  return (
    <WhenHomeLoaded>
      <Stack>
        <Toolbar actions={actions}>
          <SearchBox value={query} onInput={setQuery} placeholder={searchAccountsLabel()} />
          <ServiceFilters />
        </Toolbar>
        {clusterByDomain(shown).map(({ domain, emails }) => (
          <Card key={domain} title={domain}>
            <ItemList>
              {emails.map((address) => (
                <MailboxRow
                  key={address}
                  address={address}
                  note={usageOf(address)}
                  onClick={() => openInboxOf(address)}
                >
                  <Menu actions={mailboxActions(address)} />
                </MailboxRow>
              ))}
            </ItemList>
          </Card>
        ))}
        {shown.length === 0 && <NoMatchingAccounts />}
      </Stack>
    </WhenHomeLoaded>
  );
}
