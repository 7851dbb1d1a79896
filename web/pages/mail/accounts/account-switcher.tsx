/*
 * Shows a dialog for moving between mailboxes, with the current one at the top and a search box
 * over the rest. The typed query narrows the known mailboxes, and the matches are then split into
 * connected and disconnected groups drawn by the same row list. Choosing a connected row goes to
 * that mailbox, and the footer button opens the sheet for adding an external account.
 */
import { Plus } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { sameMailbox } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { ItemList } from '#ui/display/item-list.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { goToMail } from '../frame/navigation.ts';
import { openSheet } from '../frame/sheets.ts';
import { shownError } from '../session/banner.ts';
import { friendlyError } from '../session/error-texts.ts';
import { addAccountLabel, openExternalSheet } from './external-sheet.tsx';
import {
  disconnectedLabel,
  MailboxRow,
  matchesQuery,
  NoMatchingAccounts,
  QuickActions,
  searchAccountsLabel,
} from './mailbox-row.tsx';
import { allKnownMailboxes, currentMailbox, isDisconnectedMailbox } from './mailboxes.ts';
import { PictureEditor } from './picture-editor.tsx';
import { mailboxName } from './profiles.ts';

/**
 * A disconnected mailbox gets no click handler, so its row cannot be used to switch, but its quick
 * actions remain available. The current mailbox is found with `sameMailbox` rather than by
 * comparing strings.
 */
function Rows({ addresses }: { addresses: string[] }) {
  return (
    <ItemList>
      {addresses.map((address) => (
        <MailboxRow
          key={address}
          address={address}
          selected={sameMailbox(address, currentMailbox())}
          onClick={isDisconnectedMailbox(address) ? undefined : () => goToMail(address)}
        >
          <QuickActions address={address} />
        </MailboxRow>
      ))}
    </ItemList>
  );
}

function AccountSwitcher() {
  const [query, setQuery] = useState('');
  const current = currentMailbox();
  // Reads the signal during render, so the list follows mailboxes that are added or removed while
  // the dialog is open.
  const matching = allKnownMailboxes.value.filter(matchesQuery(query));
  // Taken from the matches, not from all mailboxes, so the search covers both groups. With five
  // matches of which two are disconnected, three rows stand above the heading and two below.
  const disconnected = matching.filter(isDisconnectedMailbox);
  const add = (
    <Button icon={Plus} onClick={() => void openExternalSheet()}>
      {addAccountLabel()}
    </Button>
  );
  // The block for the current mailbox does not depend on the query and is left out when there is
  // none. The notice for no matches needs a non-empty query, so an empty account list alone does
  // not trigger it.
  return (
    <Dialog title={lang('Switch account', 'Badilisha akaunti')} footer={add}>
      <Stack>
        {shownError.value && <Notice tone="danger">{friendlyError(shownError.value)}</Notice>}
        {current && (
          <Row gap="medium" wrap={false}>
            <PictureEditor address={current} size="large" />
            <Stack gap="none" class="mailbox-detail">
              <strong>{mailboxName(current)}</strong>
              <span class="muted">{current}</span>
            </Stack>
          </Row>
        )}
        <div>
          <SearchBox id="accountSwitcherSearch" value={query} onInput={setQuery} placeholder={searchAccountsLabel()} />
        </div>
        <Rows addresses={matching.filter((address) => !isDisconnectedMailbox(address))} />
        {disconnected.length > 0 && <h3>{disconnectedLabel()}</h3>}
        {disconnected.length > 0 && <Rows addresses={disconnected} />}
        {query && matching.length === 0 && <NoMatchingAccounts />}
      </Stack>
    </Dialog>
  );
}

export const openAccountSwitcher = () => openSheet(() => <AccountSwitcher />);
