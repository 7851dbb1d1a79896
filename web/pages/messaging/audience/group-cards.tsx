/*
 * Lists the audience groups as cards that can be searched, ticked and written to by SMS or email.
 * Ticks live in the module's picked signal: GroupCard writes it through its tick box, Cards turns
 * it back into groups, and PickBar acts on those groups. The screen also offers to connect Google
 * contacts or sync them, with progress on its own status line. The editors, the group dialog and
 * the sync code are imported only when a button asks for them.
 */
import { signal, useSignal } from '@preact/signals';
import { Upload, Users } from 'lucide-preact';
import { type AudienceGroup, peopleOf, phoneOf } from '#contract/messaging/audience.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { audienceGroups, audienceSources } from '#features/audience/audience-groups.ts';
import { connectGoogleToCrm, googleConnected } from '#features/google-contacts/connection.ts';
import { reportOn, type Status, StatusLine } from '#features/status-line.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row, Stack, Toolbar } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { TickBox } from '#ui/table/selection.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { openMsgImportContacts } from '../frame/openers.ts';
import './group-cards.css';

/**
 * Keys of the ticked groups. Being outside the components, they survive leaving the screen.
 * Replace the set instead of adding to it: a signal notifies its readers only when it gets a new
 * value.
 */
const picked = signal<ReadonlySet<string>>(new Set());

/**
 * Gives up to three names, using the phone for a person without one. Five contacts give three
 * names and an ellipsis; three contacts give just the names, as 3 > 3 is false.
 */
function firstNames(group: AudienceGroup): string {
  const contacts = group.contacts ?? [];
  const names = contacts.slice(0, 3).map((person) => person.name || phoneOf(person));
  return names.join(', ') + (contacts.length > names.length ? '…' : '');
}

/**
 * forDialog can come back with nothing, and then no dialog is opened.
 */
async function viewContactGroup(key: string): Promise<void> {
  void (await forDialog(import('./group-detail.tsx')))?.openGroupDetail(key);
}

function GroupCard({ group }: { group: AudienceGroup }) {
  const { key, label, source = 'other' } = group;
  const contacts = group.contacts ?? [];
  const size = lang(counted(contacts.length, 'contact'), `Watu ${contacts.length}`);
  const tick = <TickBox selection={picked} keys={[key]} label={lang(`Select ${label}`, `Chagua ${label}`)} />;
  const view = (
    <Button size="small" aria-label={`${WORDS.view()} ${label}`} onClick={() => viewContactGroup(key)}>
      {WORDS.view()}
    </Button>
  );
  // Reading picked here makes the card redraw when its own tick or the Clear button changes the
  // set.
  const look = picked.value.has(key) ? 'group-card-ticked' : undefined;

  if (isPhoneLayout.value) {
    return (
      <Card class={look}>
        <Row wrap={false}>
          {tick}
          <div class="card-heading">
            <strong>{label}</strong>
            <span class="card-description">{dotted(size, audienceSources.label(source))}</span>
          </div>
          {view}
        </Row>
      </Card>
    );
  }
  return (
    <Card class={look} title={label} description={size} actions={tick}>
      <Stack gap="small">
        <p class="muted">{firstNames(group)}</p>
        <Row justify="between">
          <Badge tone={audienceSources.look(source).tone}>{audienceSources.label(source)}</Badge>
          {view}
        </Row>
      </Stack>
    </Card>
  );
}

/**
 * Works on the groups it is given, which Cards has already narrowed to the ticked ones.
 */
function PickBar({ groups }: { groups: AudienceGroup[] }) {
  const groupKeys = groups.map(({ key }) => key);
  // The set counts a number once even when it is in several groups, and an empty phone becomes an
  // empty list that flatMap drops. Phones A, A and none make 1.
  const phones = new Set(peopleOf(groups, groupKeys).flatMap(({ phone }) => phone || [])).size;

  async function writeSms() {
    void (await forDialog(import('../campaigns/campaign-editor.tsx')))?.openCampaignEditor({ groupKeys });
  }

  async function writeEmail() {
    const { writeMailTo } = await import('../email/email-form.tsx');
    const { addEmailGroupRecipients } = await import('../email/audience-pickers.tsx');
    // A contact without an email yields an empty list and so drops out.
    const added = groups.flatMap(({ contacts }) => contacts.flatMap(({ email }) => (email ? { email } : [])));
    // The groups' recipients are added in a callback, which leaves the moment to writeMailTo
    // instead of doing it before the form is there.
    await writeMailTo(added, () => addEmailGroupRecipients(groups));
  }

  const actions = (
    <Row gap="tight">
      <Button size="small" onClick={writeSms}>
        {lang('Send SMS', 'Tuma SMS')}
      </Button>
      <Button size="small" onClick={writeEmail}>
        {lang('Send email', 'Tuma barua pepe')}
      </Button>
      <Button size="small" variant="ghost" onClick={() => (picked.value = new Set())}>
        {lang('Clear', 'Ondoa alama')}
      </Button>
    </Row>
  );
  return (
    <Notice id="cgPickBar" icon={Users} actions={actions}>
      {lang(
        `${counted(groups.length, 'group')} selected · ${counted(phones, 'unique phone number')}`,
        `Makundi ${groups.length} yamechaguliwa · namba ${phones} tofauti`,
      )}
    </Notice>
  );
}

function Cards({ groups }: { groups: AudienceGroup[] }) {
  const search = useSignal('');
  const text = search.value.trim().toLowerCase();
  // A group is found by its label, its source or the names firstNames gives. In a group of ten,
  // the first three people can be searched for but the fourth cannot.
  const shown = groups.filter((group) =>
    holdsTyped([group.label, audienceSources.label(group.source), firstNames(group)].join('\n'), text),
  );
  // Filtered from all groups and not from shown, so a ticked group that the search hides still
  // counts in the bar and still gets the message. The key of a group that is gone matches nothing
  // and is left out.
  const ticked = groups.filter(({ key }) => picked.value.has(key));
  return (
    <>
      <Toolbar>
        <SearchBox value={search.value} onInput={(typed) => (search.value = typed)} />
      </Toolbar>
      {ticked.length > 0 && <PickBar groups={ticked} />}
      {shown.length === 0 && (
        <EmptyState compact>
          {lang('No group matches that search.', 'Hakuna kundi linalolingana na utafutaji huo.')}
        </EmptyState>
      )}
      <Grid columns={3}>
        {shown.map((group) => (
          <GroupCard key={group.key} group={group} />
        ))}
      </Grid>
    </>
  );
}

/**
 * Kept outside the component, so the outcome of a sync is still there when the user leaves the
 * screen and returns.
 */
const googleStatus = signal<Status>();

async function syncGoogle() {
  const { syncGoogleContacts } = await import('#features/google-contacts/sync.ts');
  await reportOn(googleStatus, syncGoogleContacts);
}

/**
 * Offers nothing until the connection state has loaded; otherwise a connected user could be asked
 * to connect again. After that, the loaded value decides between syncing and connecting.
 */
function googleAction() {
  if (googleConnected.state.value.status !== 'loaded') return false;
  return googleConnected.data
    ? { label: lang('Sync Google', 'Sawazisha Google'), run: syncGoogle }
    : { label: lang('Connect Google', 'Unganisha Google'), run: () => connectGoogleToCrm('/messaging/') };
}

/**
 * Only the group list waits in Loaded. The Google state is read apart from it, so the cards do not
 * depend on that answer.
 */
export function View() {
  useFresh(googleConnected);
  useFresh(audienceGroups);
  return (
    <Screen
      id="tab-contacts"
      title={lang('Contact Groups', 'Makundi ya Anwani')}
      mainAction={{ label: lang('Import contacts', 'Leta mawasiliano'), icon: Upload, run: openMsgImportContacts }}
      moreActions={[googleAction()]}
    >
      <StatusLine id="msg-gc-status" status={googleStatus} />
      <Loaded resource={audienceGroups}>
        {(groups) =>
          groups.length > 0 ? (
            <Cards groups={groups} />
          ) : (
            <EmptyState icon={Users}>
              {lang(
                'No contacts found. Add customers in Accounting or leads in CRM.',
                'Hakuna anwani. Ongeza wateja kwenye Uhasibu au watarajiwa kwenye CRM.',
              )}
            </EmptyState>
          )
        }
      </Loaded>
    </Screen>
  );
}
