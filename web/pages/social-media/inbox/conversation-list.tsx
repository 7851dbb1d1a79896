/*
 * Draws the inbox's left column: search, filters, network tabs and the rows of conversations. The
 * controls all write to the shared `filters` signal through setFilters, and Rows reads it back and
 * applies matchesFilters to the loaded conversations, so filtering happens in the browser. The
 * pills and the panel are two views of the same filters, one shown at a time. A click on a row
 * goes to openConversation in the store.
 */
import { useSignal } from '@preact/signals';
import { Flag, SlidersHorizontal, Star } from 'lucide-preact';
import { DAY_MS } from '#contract/durations.ts';
import { connectionName, isConnected, providerLabel, PROVIDERS } from '#contract/social-media/connection.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { timeAgo } from '#widgets/notification-bell/activity-rules.ts';
import { ProviderChip, ProviderIcon } from '../connections/providers.tsx';
import { smOpenConnectProfileModal } from '../frame/openers.ts';
import { connections } from '../social-data.ts';
import { type Conversation, type InboxFilters, matchesFilters } from './conversations.ts';
import { conversations, filters, inbox, openConversation, openedConversation } from './inbox-store.ts';

const PAGE = 20;

/**
 * Assigns a new object because a signal reacts to a changed reference, not to a changed property.
 * Fields not named in `changes` keep their value.
 */
const setFilters = (changes: Partial<InboxFilters>) => (filters.value = { ...filters.value, ...changes });

function smTimeAgo(moment: string): string {
  // Under seven days old gives a relative time, older gives a date. The pattern cuts a space and
  // four digits at the end, so "12 May 2024" would become "12 May"; text that ends otherwise is
  // left as it is.
  return Date.now() - Date.parse(moment) < 7 * DAY_MS
    ? timeAgo(moment)
    : formatCalendarDate(moment).replace(/ \d{4}$/, '');
}

/**
 * A function rather than a constant, so that lang is asked at each render. The values must match
 * what matchesFilters compares: 'dm' means direct messages, anything else but 'all' means the
 * rest.
 */
const typeOptions = () => [
  { value: 'dm', label: lang('Messages', 'Jumbe') },
  { value: 'comment', label: lang('Comments', 'Maoni') },
];

const statusOptions = () => [
  { value: 'unread', label: lang('Unread', 'Hazijasomwa') },
  { value: 'priority', label: lang('Priority', 'Kipaumbele') },
  { value: 'follow_up', label: lang('Follow up', 'Fuatilia') },
];

export function PlatformTabs() {
  const all = conversations.value;
  // Grouped from the whole list, not the filtered one, so the unread badges do not change with the
  // search or the other filters.
  const byProvider = Map.groupBy(all, ({ first }) => first.provider);
  const connected = (connections().data ?? []).filter(isConnected).map(({ provider }) => provider);

  // `own` defaults to an empty list because a connected network without conversations has no group
  // in the map. Changing the network also resets the account, since an account of the previous
  // network would match nothing under the new one.
  function tab(platform: string, label: string, own: Conversation[] = []) {
    const unread = own.filter(({ isRead }) => !isRead).length;
    return (
      <ProviderChip
        key={platform}
        provider={platform === 'all' ? undefined : platform}
        pressed={filters.value.platform === platform}
        onClick={() => setFilters({ platform, connectionId: 'all' })}
      >
        {label}
        {unread > 0 && (
          <span id={`sm-inbox-badge-${platform}`}>
            <Badge tone="accent">{unread}</Badge>
          </span>
        )}
      </ProviderChip>
    );
  }

  // The order comes from PROVIDERS. A network gets a tab when it has conversations or a connected
  // account, so old conversations stay reachable after the account is disconnected.
  return (
    <div id="sm-inbox-tabs" class="provider-chips" role="group" aria-label={lang('Networks', 'Mitandao')}>
      {tab('all', lang('All', 'Zote'), all)}
      {PROVIDERS.filter((provider) => byProvider.has(provider) || connected.includes(provider)).map((provider) =>
        tab(provider, providerLabel(provider), byProvider.get(provider)),
      )}
    </div>
  );
}

/** A pill shows one view; the panel combines a status, a type and an account. */
function Pills() {
  const { status, type } = filters.value;
  // Both fields are reset before the pill's own view is applied. With type 'dm' set, pressing
  // Unread gives status 'unread' and type 'all'; pressing it again gives 'all' for both, because
  // spreading false adds nothing.
  const pill = (label: string, pressed: boolean, view: Partial<InboxFilters>) => (
    <ProviderChip pressed={pressed} onClick={() => setFilters({ status: 'all', type: 'all', ...(!pressed && view) })}>
      {label}
    </ProviderChip>
  );
  return (
    <div class="provider-chips">
      {statusOptions().map(({ value, label }) => pill(label, status === value, { status: value }))}
      {typeOptions().map(({ value, label }) => pill(label, type === value, { type: value }))}
    </div>
  );
}

function FilterPanel() {
  const { platform } = filters.value;
  // Narrowed to the chosen network, so the select does not offer an account that would leave the
  // list empty.
  const accounts = (connections().data ?? []).filter(({ provider }) => platform === 'all' || provider === platform);
  // Builds one select for one filter field. The first option is 'all', the value matchesFilters
  // takes as no restriction, and `name` decides both which field is read and which is written.
  const select = (
    name: keyof InboxFilters,
    label: string,
    all: string,
    options: { value: string; label: string; group?: string }[],
  ) => (
    <FilterSelect
      label={label}
      options={[{ value: 'all', label: all }, ...options]}
      value={filters.value[name]}
      onChange={(value) => setFilters({ [name]: value })}
    />
  );
  return (
    <Row id="sm-inbox-filters-panel" gap="tight">
      {select('status', WORDS.status(), lang('Any status', 'Hali yoyote'), statusOptions())}
      {select('type', WORDS.type(), lang('Any type', 'Aina yoyote'), typeOptions())}
      {select(
        'connectionId',
        WORDS.account(),
        lang('All accounts', 'Akaunti zote'),
        accounts.map((account) => ({
          value: account.connectionId,
          label: connectionName(account),
          group: providerLabel(account.provider),
        })),
      )}
    </Row>
  );
}

function ConversationRow({ conversation, isOpen }: { conversation: Conversation; isOpen: boolean }) {
  // The name and network come from the first item, the preview and time from the latest. A latest
  // message without text is shown as an attachment.
  const { first, last, isRead, notes } = conversation;
  return (
    <button
      type="button"
      class={classNames('inbox-contact', !isRead && 'is-unread')}
      aria-current={isOpen || undefined}
      onClick={() => openConversation(conversation)}
    >
      <ProviderIcon provider={first.provider} />
      <span class="inbox-contact-name truncate">{first.fromName}</span>
      <span class="inbox-contact-aside">{smTimeAgo(last.timestamp)}</span>
      <span class="inbox-contact-text truncate">
        {last.isOwnReply && lang('You: ', 'Wewe: ')}
        {last.body || lang('📎 Attachment', '📎 Kiambatisho')}
      </span>
      <span class="inbox-contact-aside">
        {notes.isPriority && <Star size={14} role="img" aria-label={lang('Priority', 'Kipaumbele')} />}
        {notes.isFollowUp && <Flag size={14} role="img" aria-label={lang('Follow up', 'Fuatilia')} />}
        {!isRead && <span class="inbox-unread" role="img" aria-label={lang('Unread', 'Haijasomwa')} />}
      </span>
    </button>
  );
}

function Rows() {
  // How many rows may show. With 45 matches the button takes it from 20 to 40 and then 60, where
  // the slice gives all 45 and the button disappears. A changed filter does not reset it while the
  // component stays mounted.
  const shown = useSignal(PAGE);
  const chosen = filters.value;
  const matching = conversations.value.filter((conversation) => matchesFilters(conversation, chosen));
  // Two cases share this state: an inbox with nothing in it, and filters that match nothing. The
  // connect button needs a loaded, empty list of connections, so it does not flash up while they
  // are loading.
  if (matching.length === 0) {
    return (
      <EmptyState
        compact
        action={
          connections().data?.length === 0 && (
            <Button onClick={smOpenConnectProfileModal}>{lang('Connect a profile', 'Unganisha akaunti')}</Button>
          )
        }
      >
        {conversations.value.length === 0
          ? lang('Comments, messages and mentions arrive here.', 'Maoni, jumbe na kutajwa hufika hapa.')
          : lang('No conversation matches.', 'Hakuna mazungumzo yanayolingana.')}
      </EmptyState>
    );
  }
  // The open row is found by object identity, not by id, so openedConversation must hold an object
  // from the current list.
  return (
    <div class="inbox-rows">
      {matching.slice(0, shown.value).map((conversation) => (
        <ConversationRow
          key={conversation.id}
          conversation={conversation}
          isOpen={conversation === openedConversation.value}
        />
      ))}
      {matching.length > shown.value && (
        <Button fullWidth variant="ghost" onClick={() => (shown.value += PAGE)}>
          {lang('Show more', 'Onyesha zaidi')}
        </Button>
      )}
    </div>
  );
}

export function ConversationList() {
  // Local to the mounted list. Closing the panel swaps the controls but leaves the filters set in
  // it active.
  const showsPanel = useSignal(false);
  return (
    <section class="inbox-list">
      <div class="inbox-filters">
        <Row wrap={false}>
          <SearchBox id="sm-inbox-search" value={filters.value.search} onInput={(search) => setFilters({ search })} />
          <IconButton
            icon={SlidersHorizontal}
            label={lang('Filters', 'Vichujio')}
            aria-expanded={showsPanel.value}
            onClick={() => (showsPanel.value = !showsPanel.value)}
          />
        </Row>
        {showsPanel.value ? <FilterPanel /> : <Pills />}
      </div>
      <Loaded resource={inbox()}>{() => <Rows />}</Loaded>
    </section>
  );
}
