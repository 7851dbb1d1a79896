/*
 * Builds the settings page, with a searchable list of mailboxes in the main column and the
 * account's rows, the alerts and an offer to install beside it. The search text narrows the known
 * mailboxes first, and the matches are then split by whether externalAccountFor finds something,
 * so an address lands in exactly one of the two groups. A group is folded by domain, and a click
 * on a row opens the sheet for its sender name.
 */
import { useState } from 'preact/hooks';
import { sameMailbox } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { Card } from '#ui/display/card.tsx';
import { ItemList } from '#ui/display/item-list.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { mailboxActions, removeAction, signatureAction } from '../accounts/mailbox-actions.ts';
import {
  ActionIcon,
  MailboxRow,
  matchesQuery,
  NoMatchingAccounts,
  QuickActions,
  searchAccountsLabel,
} from '../accounts/mailbox-row.tsx';
import { allKnownMailboxes, clusterByDomain, externalAccountFor } from '../accounts/mailboxes.ts';
import { openSenderNameSheet } from '../accounts/sender-name-sheet.tsx';
import { openMailbox } from '../inbox/inbox-state.ts';
import { me } from '../session/mail-session.ts';
import { canOfferInstall, InstallButton, installHint } from '../sign-in/install-offer.tsx';
import { AlertsCard } from './alerts-card.tsx';
import { PersonalRows } from './personal-rows.tsx';

const MOST_UNFOLDED = 4;

/** A phone has no room for the buttons beside an address. */
function RowButtons({ address }: { address: string }) {
  if (isPhoneLayout.value) return <Menu actions={mailboxActions(address)} />;
  // Removal is offered just where an outside account exists for the address, so hosted mailboxes
  // get no such button.
  return (
    <>
      <ActionIcon action={signatureAction(address)} />
      <QuickActions address={address} />
      {externalAccountFor(address) && <ActionIcon action={removeAction(address)} />}
    </>
  );
}

function MailboxGroup({ title, addresses }: { title: string; addresses: string[] }) {
  // Drops the heading as well, so a search that matches hosted mailboxes alone leaves no bare
  // title for the outside ones.
  if (addresses.length === 0) return null;
  const clusters = clusterByDomain(addresses);
  // Four addresses over three domains all start unfolded; five over two domains start folded,
  // except the domain that holds the open mailbox. A single domain starts unfolded at any size.
  // The count is of the addresses that match, so a search that narrows twelve to three unfolds
  // them.
  const isShort = addresses.length <= MOST_UNFOLDED || clusters.length === 1;
  return (
    <div>
      <h3>{title}</h3>
      {clusters.map(({ domain, emails }) => (
        <details
          key={domain}
          class="mailbox-cluster"
          open={isShort || emails.some((address) => sameMailbox(address, openMailbox.value))}
        >
          <summary>
            {domain || lang('Email accounts', 'Akaunti za barua pepe')} <span class="muted">· {emails.length}</span>
          </summary>
          <ItemList>
            {emails.map((address) => (
              <MailboxRow key={address} address={address} onClick={() => openSenderNameSheet(address)}>
                <RowButtons address={address} />
              </MailboxRow>
            ))}
          </ItemList>
        </details>
      ))}
    </div>
  );
}

function Mailboxes() {
  const [query, setQuery] = useState('');
  // The message for no matches below also needs a query, so a person without mailboxes is not told
  // that a search failed.
  const matching = allKnownMailboxes.value.filter(matchesQuery(query));
  return (
    <Card
      title={lang('Mailboxes', 'Masanduku')}
      description={lang('Choose one to change its sender name.', 'Chagua moja ili kubadilisha jina la mtumaji.')}
    >
      <div>
        <SearchBox value={query} onInput={setQuery} placeholder={searchAccountsLabel()} />
      </div>
      <MailboxGroup
        title={lang('Hosted with us', 'Yanayohifadhiwa kwetu')}
        addresses={matching.filter((address) => !externalAccountFor(address))}
      />
      <MailboxGroup
        title={lang('Outside accounts', 'Akaunti za nje')}
        addresses={matching.filter(externalAccountFor)}
      />
      {query && matching.length === 0 && <NoMatchingAccounts />}
    </Card>
  );
}

export function SettingsPage() {
  // Undefined until the account has loaded and again once the session ends, hence the optional
  // reads. An empty name falls back to the general title too.
  const user = me.value?.user;
  return (
    <Grid columns="main-side" align="start">
      <Mailboxes />
      <Stack>
        <Card title={user?.name || lang('Your account', 'Akaunti yako')} description={user?.email}>
          <ItemList>
            <PersonalRows />
          </ItemList>
        </Card>
        <AlertsCard />
        {canOfferInstall() && (
          <Card title={lang('The app', 'Programu')} description={installHint()}>
            <InstallButton />
          </Card>
        )}
      </Stack>
    </Grid>
  );
}
