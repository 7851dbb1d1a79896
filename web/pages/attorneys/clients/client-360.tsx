/*
 * Shows everything the firm holds on one client in a single drawer: a summary, an action menu and
 * six tabs. One profile request supplies the summary and the overview, cases, conflicts and links
 * tabs, while tasks and files are given just the client id. The drawer calls describe with the
 * loaded profile to get its content. The current tab is held in the outer component, so an action
 * such as an upload can switch to the tab that shows its result.
 */
import { Contact, Globe, LogIn, Pencil, Plus, Send, ShieldCheck, Upload } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { readClientNotes } from '#contract/attorneys/client-notes.ts';
import type { ClientProfile } from '#contract/attorneys/client-requests.ts';
import type { ConflictCheck, FirmClient } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { canImpersonateClientPortal, may } from '../access.ts';
import { ConflictResult } from '../conflicts/conflict-history.tsx';
import { firm } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { caseStatusTerms } from '../labels/own-terms.ts';
import { clientName } from '../labels/record-names.ts';
import { entityKinds, kycStatuses } from '../labels/terms.ts';
import { openCase } from '../open-case.ts';
import { openTaskDialog } from '../tasks/task-dialog.tsx';
import { ClientTasks } from '../tasks/task-rows.tsx';
import { openClientDialog } from './client-dialog.tsx';
import { ClientFiles } from './client-files.tsx';
import { messageAction } from './client-message.ts';
import { openClientUpload } from './client-upload.tsx';
import { impersonateClientPortal, sendClientProgressLink } from './progress-link.ts';

/**
 * The open count comes from the profile as its own number, while the total is the length of the
 * case list. When the profile leaves them out, both show 0.
 */
function Identity({ profile: { client, matters: cases = [], openMatters = 0 } }: { profile: ClientProfile }) {
  // An empty status is treated like a missing one, hence || and not ??. The client list uses the
  // same fallback, so both show the same badge.
  const kyc = kycStatuses.look(client.kycStatus || 'unknown');
  return (
    <Row gap="medium" wrap={false} align="start">
      <Avatar name={clientName(client)} size="large" />
      <Stack gap="tight">
        <Row>
          <Badge>{entityKinds.label(client.clientKind)}</Badge>
          <Badge tone={kyc.tone}>KYC {kyc.label}</Badge>
          {client.portalEnabled && <Badge tone="info">{lang('Portal enabled', 'Portal ya mteja imewashwa')}</Badge>}
        </Row>
        <Text tone="neutral">{dotted(formatPhone(client.phone) || '—', client.email || '—')}</Text>
        <Text>
          {lang('Open cases', 'Mashauri yanayoendelea')}: <b>{openMatters}</b> · {WORDS.total()}: <b>{cases.length}</b>
        </Text>
      </Stack>
    </Row>
  );
}

/**
 * The contact person is listed for organisations only, and the notes row appears only when there
 * is something besides the TIN and address.
 */
function OverviewPane({ client }: { client: FirmClient }) {
  // The notes text also carries the TIN and the address, so it is taken apart here. A TIN found in
  // it goes before the one on the client record, the same choice the edit dialog makes when it
  // fills its fields.
  const { tin, address, others } = readClientNotes(client.notes);
  return (
    <Card>
      <Facts
        facts={[
          client.clientKind === 'org' && {
            label: lang('Contact person', 'Mtu wa mawasiliano'),
            value: client.contactPersonName,
          },
          { label: WORDS.phone(), value: formatPhone(client.phone) },
          { label: 'TIN', value: tin || client.tin },
          { label: WORDS.email(), value: client.email, wide: true },
          { label: WORDS.address(), value: address, wide: true },
          others.length > 0 && { label: WORDS.notes(), value: <Text block>{others.join('\n')}</Text>, wide: true },
        ]}
      />
    </Card>
  );
}

/**
 * The cases arrive with the profile, so the list is given a plain array and sends no request of
 * its own. Opening a row is left to the caller, which has to close the drawer as well.
 */
function CasesPane({ cases, onOpen }: { cases: Matter[]; onOpen: (matterId: string) => void }) {
  return (
    <RecordList<Matter>
      source={cases}
      rowKey={(matter) => matter.matterId}
      empty={lang('This client has no cases yet.', 'Mteja huyu bado hana shauri.')}
      columns={[
        textColumn(lang('Case', 'Shauri'), (matter) => shownName(matter.title), {
          strong: true,
          // The case number goes under the title as the second line of the cell.
          detail: (matter) => matter.matterNo,
        }),
        dateColumn(lang('Opened', 'Lilifunguliwa'), (matter) => matter.openedAt),
        badgeColumn(WORDS.status(), (matter) => caseStatusTerms.look(matter.status)),
      ]}
      onRowClick={(matter) => onOpen(matter.matterId)}
    />
  );
}

function ConflictsPane({ checks }: { checks: ConflictCheck[] }) {
  // Checks are drawn in the order the profile gives them, keyed by their id. The empty state below
  // is reached only when there are none.
  if (checks.length > 0) return checks.map((check) => <ConflictResult key={check.conflictCheckId} check={check} />);
  return (
    <EmptyState icon={ShieldCheck}>
      {lang('No conflict check names this client.', 'Hakuna ukaguzi wa mgongano wa maslahi unaomtaja mteja huyu.')}
    </EmptyState>
  );
}

/**
 * The CRM row becomes a link only when a contact is linked and the user has access to the CRM.
 * Without that access the contact's name still shows as plain text. The link leads to the contacts
 * tab, not to the contact itself.
 */
function LinksPane({ profile: { client, crmContactName } }: { profile: ClientProfile }) {
  return (
    <ItemList>
      <Item
        leading={<IconBox icon={Contact} />}
        title={lang('CRM contact', 'Anwani ya CRM')}
        detail={client.crmContactId ? crmContactName : lang('Not linked', 'Haijaunganishwa')}
        href={client.crmContactId && hasAppAccess('crm') ? moduleLink('crm', { tab: 'contacts' }) : undefined}
      />
      <Item
        leading={<IconBox icon={Globe} />}
        title={lang('Client portal', 'Portal ya mteja')}
        detail={
          client.portalEnabled
            ? lang('Portal enabled', 'Portal ya mteja imewashwa')
            : lang('Client portal is not enabled for this customer.', 'Portal ya mteja haijawashwa kwa mteja huyu.')
        }
      />
    </ItemList>
  );
}

/**
 * Builds the menu in display order. An action the user may not take leaves a false value in its
 * place instead of an entry. The caller passes showFiles because the tab state lives in the drawer
 * component.
 */
function clientActions({ client, matters: cases = [] }: ClientProfile, showFiles: () => void) {
  const { clientId, phone, email } = client;
  // Adding a task has no permission check here, unlike most entries below. The dialog opens with
  // this client already filled in.
  return [
    { label: lang('Add task', 'Ongeza kazi'), icon: Plus, run: () => void openTaskDialog({ clientId }) },
    may('documents.write') && {
      label: lang('Upload file', 'Pakia faili'),
      icon: Upload,
      // The upload dialog resolves with a count. The drawer moves to the files tab only when that
      // is not zero, so a dialog closed without an upload leaves the user on the current tab.
      run: () => void openClientUpload(clientId, cases).then((count) => count && showFiles()),
    },
    may('clients.write') && { label: WORDS.edit(), icon: Pencil, run: () => void openClientDialog(client) },
    messageAction(client),
    may('clients.write') &&
      Boolean(phone || email) && {
        label: lang('Send login link', 'Tuma kiungo cha kuingia'),
        icon: Send,
        hint: lang(
          'Texts / emails the client a one-time link to follow their case in the client portal.',
          'Humtumia mteja kiungo cha mara moja kwa SMS au barua pepe ili afuatilie shauri lake.',
        ),
        // The entry needs a phone number or an email address on record, since the link is sent by
        // one of these.
        run: () => sendClientProgressLink(clientId),
      },
    canImpersonateClientPortal() && {
      label: lang('Log in as client', 'Ingia kama mteja'),
      icon: LogIn,
      hint: lang(
        "Open this client's portal as the client — no OTP. Admin / partner only.",
        'Fungua portal ya mteja huyu kama mteja — bila OTP. Msimamizi / mbia pekee.',
      ),
      // Who may do this is decided by its own check, canImpersonateClientPortal, and not by the
      // 'clients.write' permission that governs editing and login links.
      run: () => impersonateClientPortal(clientId),
    },
  ];
}

/**
 * Holds the two things the drawer needs to keep: the profile resource and the chosen tab. The
 * close function comes from the dialog that hosts it.
 */
function Client360({ clientId, firstTab, close }: { clientId: string; firstTab: string; close: () => void }) {
  const source = firm.useResource('GET /attorneys/clients/:clientId/full-profile', { params: { clientId } });
  // firstTab only sets the starting value. After that the tab changes through setTab, either from
  // the tab strip or from an action.
  const [tab, setTab] = useState(firstTab);

  // Closes the client drawer before opening the case, so the client does not stay open behind it.
  function showCase(matterId: string) {
    close();
    openCase(matterId);
  }

  // Turns a loaded profile into the drawer's name, actions, summary and tabs. It is nested in the
  // component because it needs setTab, showCase and the client id.
  function describe(profile: ClientProfile): RecordLook {
    // The lists default to empty because the panes read their length or rows directly. A profile
    // without cases or checks then gets the empty messages instead of an error.
    const { client, matters: cases = [], conflictChecks: checks = [] } = profile;
    // The tab ids are a contract with the callers: setTab('files') above and the tab argument of
    // openClient360 must name one of them. The cases tab has the id 'matters', not 'cases'.
    return {
      name: clientName(client),
      description: lang('Client 360', 'Mteja 360'),
      actions: clientActions(profile, () => setTab('files')),
      summary: <Identity profile={profile} />,
      tabs: [
        { id: 'overview', label: WORDS.overview(), content: <OverviewPane client={client} /> },
        {
          id: 'matters',
          label: lang('Litigation / Cases', 'Mashauri'),
          content: <CasesPane cases={cases} onOpen={showCase} />,
        },
        { id: 'tasks', label: lang('Tasks', 'Kazi'), content: <ClientTasks clientId={clientId} /> },
        { id: 'files', label: lang('Files', 'Faili'), content: <ClientFiles clientId={clientId} /> },
        {
          id: 'conflicts',
          label: lang('Conflict check', 'Ukaguzi wa mgongano'),
          content: <ConflictsPane checks={checks} />,
        },
        { id: 'links', label: lang('Links', 'Viungo'), content: <LinksPane profile={profile} /> },
      ],
    };
  }

  // The drawer receives the resource itself and not its data, together with the words to use if
  // loading fails. describe therefore works with a profile that is already there.
  return (
    <RecordDrawer
      source={source}
      kind={lang('Client 360', 'Mteja 360')}
      failed={lang('Could not load client profile', 'Imeshindwa kupakia wasifu wa mteja')}
      tab={tab}
      onTab={setTab}
      describe={describe}
    />
  );
}

/**
 * The entry point for other screens. Without a tab argument the drawer starts on the overview; the
 * client list opens it that way.
 */
export function openClient360(clientId: string, tab = 'overview') {
  return openDialog((close) => <Client360 clientId={clientId} firstTab={tab} close={close} />);
}
