/*
 * Builds the mail home page from key figures, the newest unread letters and shortcuts into
 * hosting. The parts share no local state: each reads the signals of the mailbox, inbox and
 * hosting modules and redraws with them. RecentUnread also starts the loading of its own rows,
 * while the figures wait behind WhenHomeLoaded. Clicks lead on to another tab, to a letter or to a
 * hosting sign-in.
 */
import { Globe, Inbox, Mail, Server, SlidersHorizontal, Users } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { partyLabel } from '#contract/mail/addresses.ts';
import { lang } from '#core/language.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card, Tile } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { PartyAvatar } from '../accounts/address-avatar.tsx';
import {
  allKnownMailboxes,
  currentMailbox,
  homeState,
  mailboxList,
  registeredDomains,
  selectedService,
  serviceLabel,
  services,
} from '../accounts/mailboxes.ts';
import { mailboxName } from '../accounts/profiles.ts';
import { isImapConnected } from '../accounts/seats.ts';
import { goToTab } from '../frame/navigation.ts';
import { isPageAllowed } from '../frame/pages.ts';
import { servicesTab } from '../frame/view-state.ts';
import { folders, inboxFetched } from '../inbox/inbox-state.ts';
import { subjectOf, whenLabel } from '../inbox/letter-labels.ts';
import { inboxUnreadCount, unreadBadgeText } from '../inbox/unread-count.ts';
import { openMessageUid } from '../reader/open-letter.ts';
import { loadService, openSso, showHosting } from '../services/hosting.ts';
import { controlPanelLabel, WhenHomeLoaded } from '../services/service-pieces.tsx';
import { loadRecentUnread, recentUnread, recentUnreadState } from './recent-unread.ts';

/**
 * The chosen half lives in a shared signal rather than in a parameter of goToTab, so both have to
 * be set to land on the right list.
 */
function showServices(half: typeof servicesTab.value): void {
  goToTab('services');
  servicesTab.value = half;
}

/**
 * The unread figure stays undefined until folders are known, since a 0 there would claim that
 * nothing is unread. The mailbox card leads to settings for people who aren't allowed on the
 * accounts page.
 */
function Figures() {
  // Counted from mailboxList, while the card's main figure counts allKnownMailboxes, so the two
  // numbers come from different lists.
  const connected = mailboxList.value.filter(isImapConnected).length;
  return (
    <KpiStrip>
      <KpiCard
        icon={Inbox}
        label={lang('Unread', 'Zisizosomwa')}
        value={folders.value.length > 0 ? inboxUnreadCount.value : undefined}
        caption={mailboxName(currentMailbox())}
        onClick={() => goToTab('email')}
      />
      <KpiCard
        icon={Users}
        label={lang('Mailboxes', 'Masanduku')}
        value={allKnownMailboxes.value.length}
        caption={lang(`${connected} connected`, `${connected} yameunganishwa`)}
        onClick={() => goToTab(isPageAllowed('accounts') ? 'accounts' : 'settings')}
      />
      {showHosting() && (
        <KpiCard
          icon={Server}
          label={lang('Hosting services', 'Huduma za hosting')}
          value={services.value.length}
          onClick={() => showServices('hosting')}
        />
      )}
      {showHosting() && (
        <KpiCard
          icon={Globe}
          label={lang('Domains', 'Vikoa')}
          value={registeredDomains.value.length}
          onClick={() => showServices('domains')}
        />
      )}
    </KpiStrip>
  );
}

function RecentUnread() {
  const isHomeReady = homeState.value === 'ready';
  // Runs on mount and again when the home data turns ready, because the loader picks its mailboxes
  // from lists that may be fuller by then. The `void` keeps the promise from being returned, as an
  // effect's return value is taken for its cleanup function.
  useEffect(() => void loadRecentUnread(), [isHomeReady]);
  const unread = inboxUnreadCount.value;
  // The loader skips the inbox on screen, so its `complete` says nothing about that one;
  // inboxFetched answers for it. Without a current mailbox there is no such inbox to wait for.
  const isWhole = recentUnreadState.value === 'complete' && (inboxFetched.value || !currentMailbox());
  // Seen only when there are no rows. After a `partial` load the text admits the gap instead of
  // telling the person that all mail is read.
  const empty = isWhole
    ? lang('You are all caught up.', 'Umesoma barua zote.')
    : lang('Not every mailbox could be checked.', 'Si kila sanduku limeweza kukaguliwa.');
  const inboxButton = (
    <Button variant="primary" icon={Mail} onClick={() => goToTab('email')}>
      {lang('Inbox', 'Kikasha')}
      {unread > 0 && ` · ${unreadBadgeText(unread)}`}
    </Button>
  );
  // The skeleton needs both an empty list and a running first load, so unread letters of the open
  // inbox show at once while other mailboxes are still being asked. The list sets no limit of its
  // own, since recentUnread is already cut to its few rows.
  return (
    <Card title={lang('Recent unread', 'Barua mpya')} actions={inboxButton}>
      {recentUnread.value.length === 0 && recentUnreadState.value === 'loading' ? (
        <Skeleton />
      ) : (
        <ShortList most={Infinity} empty={empty}>
          {recentUnread.value.map((letter) => (
            <Item
              leading={<PartyAvatar party={letter.from} />}
              title={subjectOf(letter)}
              detail={<span class="mailbox-detail">{`${partyLabel(letter.from)} · ${letter.mailbox}`}</span>}
              trailing={<span class="mail-when muted">{whenLabel(letter.date)}</span>}
              onClick={() => openMessageUid(letter.uid, { mailbox: letter.mailbox, folder: letter.folder })}
            />
          ))}
        </ShortList>
      )}
    </Card>
  );
}

function QuickAccess() {
  const service = selectedService();
  // Without a selected service there is no id to sign in with, so the card is left out altogether.
  if (!service) return null;
  // Dropping empty parts before joining avoids a dangling separator: a service "Basic" with the
  // status label "Active" reads "Basic · Active", and without a status just "Basic".
  const options = services.value.map((each) => ({
    value: each.id,
    label: [serviceLabel(each), each.status && statusLook(each.status).label].filter(Boolean).join(' · '),
  }));
  // One service is named in a badge; two or more get a select field, whose change goes to
  // loadService. Both tiles pass the id of the selected service, so they open the one that the
  // card names.
  return (
    <Card
      title={lang('Quick access', 'Ufikiaji wa haraka')}
      actions={services.value.length === 1 && <Badge>{serviceLabel(service)}</Badge>}
    >
      {services.value.length > 1 && (
        <SelectField
          id="quickService"
          label={lang('Service', 'Huduma')}
          options={options}
          value={service.id}
          onChange={(id) => void loadService(id)}
        />
      )}
      <Tile
        icon={SlidersHorizontal}
        title={controlPanelLabel()}
        description={lang('Files, databases and domain records.', 'Faili, hifadhidata na rekodi za vikoa.')}
        onClick={() => openSso('cpanel', service.id)}
      />
      <Tile
        icon={Mail}
        title="Webmail"
        description={lang('The host’s own mail pages.', 'Kurasa za barua za mtoa huduma.')}
        onClick={() => openSso('webmail', service.id)}
      />
    </Card>
  );
}

/**
 * RecentUnread stands outside WhenHomeLoaded so that it can start before the home data arrives.
 * When showHosting changes, it moves to another parent and is mounted anew, which starts its load
 * again; the loader copes with such overlapping runs.
 */
export function HomePage() {
  return (
    <Stack>
      <WhenHomeLoaded>
        <Figures />
      </WhenHomeLoaded>
      {showHosting() ? (
        <Grid columns="main-side" align="start">
          <RecentUnread />
          <QuickAccess />
        </Grid>
      ) : (
        <RecentUnread />
      )}
    </Stack>
  );
}
