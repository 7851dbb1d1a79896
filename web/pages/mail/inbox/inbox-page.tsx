/*
 * Draws the mail page: an open letter takes it over, and otherwise the list of the folder shows.
 * Until a list has arrived, the section holds a skeleton, a way to connect a mailbox, or a retry.
 * After that it holds a bar of filters or selection buttons, then the rows, then the pager. The
 * parts share their state through signals, so a load or an action elsewhere redraws whatever reads
 * the changed value. A search without a match keeps loading older mail from an effect, with no
 * press of a button.
 */
import { KeyRound, Mail, Search, SearchX, WifiOff, X } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { isSeen } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { createMailboxLabel, openCreateSheet } from '../accounts/create-sheet.tsx';
import { addAccountLabel, openExternalSheet } from '../accounts/external-sheet.tsx';
import { homeState } from '../accounts/mailboxes.ts';
import { openPasswordSheet } from '../accounts/password-sheet.tsx';
import { needsPassword } from '../accounts/seats.ts';
import { scheduleWarmTopLetters } from '../cache/fetch-ahead.ts';
import { Conversation } from '../reader/conversation.tsx';
import { showHosting } from '../services/hosting.ts';
import { clearAlert } from '../session/banner.ts';
import { shownFolder } from './folder-model.ts';
import {
  clearSelection,
  inboxFetched,
  inboxLoading,
  LIST_PAGE,
  listTotal,
  mailFilter,
  mailSearch,
  messages,
  openLetter,
  openMailbox,
  selectedUids,
} from './inbox-state.ts';
import { LetterButtons } from './letter-buttons.tsx';
import { LetterRows } from './letter-rows.tsx';
import { MAIL_FILTERS, searchedLetters, shownListRows } from './list-rows.ts';
import { isLoadingOlder, listHasMore, loadInbox, loadOlderMessages } from './load-inbox.ts';
import './inbox-page.css';

const SEARCHED_PAGE = 200;
const SEARCH_DELAY_MS = 400;

function FilterChips() {
  // The counts follow the search text but not the chosen filter, and they count letters, not
  // conversations. 'all' has no `matches`, so its count stays undefined.
  const options = MAIL_FILTERS.map(({ id, label, matches }) => ({
    value: id,
    label: label(),
    count: matches && searchedLetters.value.filter(matches).length,
  }));
  return (
    <Segmented
      label={lang('Show', 'Onyesha')}
      options={options}
      value={mailFilter.value}
      onChange={(id) => (mailFilter.value = id)}
    />
  );
}

function ListBar() {
  const rows = shownListRows.value;
  const ticked = new Set(selectedUids.value);
  // Only ticked rows that are also shown count as chosen. With three ticked and one of them hidden
  // by a filter, the bar says 2 and passes two uids to the buttons.
  const chosen = rows.filter(({ uid }) => ticked.has(uid));
  // The first test keeps the box unticked over an empty list, where 0 === 0 would otherwise tick
  // it.
  const isAllChosen = chosen.length > 0 && chosen.length === rows.length;
  return (
    <div class="mail-list-bar">
      <input
        type="checkbox"
        class="mail-tick"
        aria-label={lang('Select all', 'Chagua zote')}
        checked={isAllChosen}
        indeterminate={chosen.length > 0 && !isAllChosen}
        onChange={() => (selectedUids.value = isAllChosen ? [] : rows.map(({ uid }) => uid))}
      />
      {chosen.length === 0 ? (
        <FilterChips />
      ) : (
        <div class="mail-selection" role="group" aria-label={lang('Selection', 'Zilizochaguliwa')}>
          <strong>{chosen.length}</strong>
          <LetterButtons uids={chosen.map(({ uid }) => uid)} isUnread={!chosen.every(isSeen)} />
          <IconButton icon={X} label={lang('Clear selection', 'Ondoa uchaguzi')} onClick={clearSelection} />
        </div>
      )}
    </div>
  );
}

function Pager() {
  const total = listTotal.value ?? 0;
  // The total is 0 until the server has given one, so the smaller number is taken and the text
  // never claims more letters than the total.
  const loaded = Math.min(total, messages.value.length);
  // A folder that fits in one page needs no pager. One of 120 letters keeps its "Showing 120 of
  // 120" after the last load, without the button.
  if (!listHasMore() && total <= LIST_PAGE) return null;
  return (
    <div class="mail-pager">
      <span>{lang(`Showing ${loaded} of ${total}`, `Inaonyesha ${loaded} kati ya ${total}`)}</span>
      {listHasMore() && (
        <Button
          id="loadOlderMail"
          size="small"
          busy={isLoadingOlder.value}
          busyLabel={WORDS.loading()}
          onClick={() => loadOlderMessages()}
        >
          {lang('Load older mail', 'Pakia barua za zamani')}
        </Button>
      )}
    </div>
  );
}

/**
 * Explains why there is no list yet. The order of the checks matters: each case is only true once
 * those before it are ruled out, and a failed load is what remains at the end.
 */
function Unopened() {
  const mailbox = openMailbox.value;
  // An empty address while the home state is still loading does not yet mean that there is no
  // mailbox, so the skeleton stands in for the invitation to add one.
  if (inboxLoading.value || (!mailbox && homeState.value === 'loading')) return <Skeleton lines={12} />;
  if (!mailbox) {
    const add = (
      <Row justify="center">
        {showHosting() && (
          <Button variant="primary" onClick={() => void openCreateSheet()}>
            {createMailboxLabel()}
          </Button>
        )}
        <Button onClick={() => void openExternalSheet()}>{addAccountLabel()}</Button>
      </Row>
    );
    return (
      <EmptyState icon={Mail} title={lang('No mailbox is connected', 'Hakuna sanduku lililounganishwa')} action={add} />
    );
  }
  if (needsPassword(mailbox)) {
    const connect = (
      <Button variant="primary" onClick={() => void openPasswordSheet({ email: mailbox, mode: 'existing' })}>
        {lang('Enter password', 'Weka nenosiri')}
      </Button>
    );
    return (
      <EmptyState
        icon={KeyRound}
        title={lang('This mailbox is not connected yet', 'Sanduku hili bado halijaunganishwa')}
        action={connect}
      >
        {mailbox}
      </EmptyState>
    );
  }
  // The old alert goes before the new attempt, so that it does not stand beside the result of this
  // one.
  function loadAgain() {
    clearAlert();
    return loadInbox();
  }
  const retry = <Button onClick={loadAgain}>{WORDS.retry()}</Button>;
  return (
    <EmptyState
      icon={WifiOff}
      title={lang('This folder could not be opened', 'Folda hii imeshindwa kufunguka')}
      action={retry}
    />
  );
}

/** A search goes on through the older mail until it finds something. */
function NoRows() {
  const text = mailSearch.value.trim();
  // False for blank text, so an empty folder or an unmatched filter alone never starts loading
  // older mail.
  const looksFurther = text !== '' && listHasMore();
  // Each new value of `messages` runs this again, so a batch without a match leads to the next
  // one. The chain ends when a row matches, which removes this component and clears its timer, or
  // when the folder has no more. A key pressed within the 400 ms also clears the timer, so only a
  // pause in the typing asks the server.
  useEffect(() => {
    if (!looksFurther) return undefined;
    const timer = setTimeout(() => void loadOlderMessages(SEARCHED_PAGE), SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [text, looksFurther, messages.value]);

  if (looksFurther && isLoadingOlder.value)
    return <EmptyState icon={Search} title={lang('Searching the older mail…', 'Inatafuta kwenye barua za zamani…')} />;
  // Loaded letters without a shown row mean that the search or the filter hid them. Only with no
  // letters at all is the folder called empty.
  return messages.value.length > 0 ? (
    <EmptyState icon={SearchX} title={lang('No loaded mail matches', 'Hakuna barua iliyopakiwa inayolingana')} />
  ) : (
    <EmptyState icon={shownFolder.value.icon} title={lang('This folder is empty', 'Folda hii ni tupu')} />
  );
}

function Letters() {
  const rows = shownListRows.value;
  // The rows are a computed value, so this runs again when the shown list changes and not at every
  // redraw.
  useEffect(scheduleWarmTopLetters, [rows]);
  return rows.length > 0 ? <LetterRows rows={rows} /> : <NoRows />;
}

function LetterList() {
  return (
    <section
      class={classNames('card mail-list', selectedUids.value.length > 0 && 'is-selecting')}
      aria-label={shownFolder.value.label}
    >
      {inboxFetched.value ? (
        <>
          <ListBar />
          <Letters />
          <Pager />
        </>
      ) : (
        <Unopened />
      )}
    </section>
  );
}

export function InboxPage() {
  return openLetter.value ? <Conversation letter={openLetter.value} /> : <LetterList />;
}
