/*
 * Brings Google contacts and labels into the CRM by three routes. `syncGoogleContacts` reads
 * contacts in the page and sends them on in batches, `syncGoogleOnServer` leaves the whole work to
 * the server, and `syncGoogleLabels` sends the member's labels with their members. Each reports
 * its steps through `tell` and resolves with a `Status` holding the final tone and text, also when
 * a request fails.
 */
import { type GoogleContact, googleContactsOf, USER_LABEL } from '#contract/crm/google-people.ts';
import type { LabelRecord, ServerSync } from '#contract/crm/google-requests.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Failure, failureText, succeed } from '#core/requests/request.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { crmData } from '../crm-data.ts';
import { failedWith } from '../messaging-data.ts';
import type { Status } from '../status-line.tsx';
import { openPeopleApi } from './people-api.ts';

/**
 * The most contacts that go into one request.
 */
const BATCH_SIZE = 500;

/** Hears each step. The outcome is the sync's result. */
type Progress = (text: string) => void;

/**
 * Failures of Google and of the CRM both end here, with a separate wording for a server that could
 * not be reached.
 */
function syncFailed(failure: Failure): Status {
  const opening = lang('Sync failed: ', 'Imeshindwa kusawazisha: ');
  const unreachable = lang('Sync failed — network error', 'Imeshindwa kusawazisha — hitilafu ya mtandao');
  return { tone: 'danger', text: failureText(failure, failedWith({ opening, unreachable })) };
}

/**
 * Sends one batch at a time and adds up the server's counts. The first failure is returned at
 * once, without the totals so far; batches sent before it are not taken back here.
 */
async function sendBatches(records: GoogleContact[], tell: Progress) {
  const totals = { imported: 0, updated: 0, skipped: 0 };
  // 1,200 records make 3 batches: two of 500 and a last one of 200, where `slice` simply stops at
  // the end of the list.
  const batches = Math.ceil(records.length / BATCH_SIZE);
  const userId = actingUserId();
  for (let batch = 1; batch <= batches; batch += 1) {
    tell(
      lang(
        `Syncing batch ${batch} of ${batches} (${records.length} total)...`,
        `Inasawazisha fungu ${batch} kati ya ${batches} (jumla ${records.length})...`,
      ),
    );
    // `createdByUserId` is spread in last, so it wins over a field of that name in the record.
    const contacts = records
      .slice((batch - 1) * BATCH_SIZE, batch * BATCH_SIZE)
      .map((record) => ({ tenantId: tenantId(), ...record, createdByUserId: userId }));
    const reply = await crmData.call('POST /crm/contacts/sync/google', { body: { userId, contacts } });
    if (!reply.ok) return reply;
    // A count that the reply leaves out adds 0, which keeps the totals from turning into NaN.
    for (const count of ['imported', 'updated', 'skipped'] as const) totals[count] += reply.data[count] ?? 0;
  }
  return succeed(totals);
}

/** Reads the address book in the page and hands it to the server in batches. */
export async function syncGoogleContacts(tell: Progress): Promise<Status> {
  const fetching = lang('Fetching contacts from Google...', 'Inaleta anwani kutoka Google...');
  tell(fetching);
  const google = await openPeopleApi(lang('No token', 'Hakuna tokeni'));
  if (!google.ok) return syncFailed(google);

  tell(lang('Fetching contact groups...', 'Inaleta makundi ya anwani...'));
  // A failure here does not stop the sync. The result is kept and looked at twice below: to go on
  // with no groups, and to end with a warning.
  const groups = await google.data.groups('name');
  const people = await google.data.everyone((count) =>
    tell(lang(`${fetching} ${count} so far`, `${fetching} ${count} hadi sasa`)),
  );
  // Without the people there is nothing to send, so this failure does end the sync.
  if (!people.ok) return syncFailed(people);

  const { length } = people.data;
  tell(lang(`Fetched ${counted(length, 'contact')}. Processing...`, `Anwani ${length} zimeletwa. Inachakata...`));
  // The records may number fewer than the people read. Batches count records, while the closing
  // text names the number read from Google.
  const records = googleContactsOf(people.data, groups.ok ? groups.data : []);
  // Tested on the records, so an address book that yields none also ends here, before any request
  // to the CRM.
  if (records.length === 0)
    return {
      tone: 'warning',
      text: lang('No contacts found in your Google account.', 'Hakuna anwani kwenye akaunti yako ya Google.'),
    };

  const sent = await writeInBulk(() => sendBatches(records, tell));
  if (!sent.ok) return syncFailed(sent);
  const { imported, updated, skipped } = sent.data;
  const text = lang(
    `Sync complete: ${imported} imported, ${updated} updated, ${skipped} skipped (${length} total from Google)`,
    `Usawazishaji umekamilika: ${imported} zimeletwa, ${updated} zimesasishwa, ${skipped} zimerukwa (jumla ${length} kutoka Google)`,
  );
  // Contacts without their group tags are still a finished sync, so the same counts are shown,
  // with a warning tone and the reason added.
  if (groups.ok) return { tone: 'success', text };
  return {
    tone: 'warning',
    text: dotted(
      text,
      lang(
        'labels could not be read, so no group tags were added',
        'lebo hazikusomeka, hivyo lebo za makundi hazikuongezwa',
      ),
    ),
  };
}

/**
 * Every field has a default, so a sparse reply still gives a full sentence. Skipped contacts are
 * named only when there are some: 0 hands `dotted` a false in place of text.
 */
function serverSyncText({
  fetched = 0,
  imported = 0,
  updated = 0,
  skipped = 0,
  grouped = 0,
  groupsMatched = [],
}: ServerSync): string {
  // Joined names are used only if `grouped` is above 0; otherwise the text says that there were no
  // new matches.
  const names = groupsMatched.join(', ');
  return dotted(
    lang(`${fetched} fetched from Google`, `${fetched} zimeletwa kutoka Google`),
    lang(`${imported} new`, `${imported} mpya`),
    lang(`${updated} updated`, `${updated} zimesasishwa`),
    skipped > 0 && lang(`${skipped} skipped`, `${skipped} zimerukwa`),
    grouped > 0
      ? lang(`${grouped} added to ${names}`, `${grouped} zimewekwa kwenye ${names}`)
      : lang('no new group matches', 'hakuna mpya kwa makundi'),
  );
}

/**
 * The request carries no contacts and no user id, and there is one progress text for its whole
 * duration, since nothing is heard until the reply.
 */
export async function syncGoogleOnServer(tell: Progress): Promise<Status> {
  tell(
    lang(
      'Fetching your Google contacts on the server… this can take a minute for a large address book.',
      'Seva inaleta anwani zako za Google… kitabu kikubwa kinaweza kuchukua dakika moja.',
    ),
  );
  const reply = await crmData.call('POST /crm/google/sync', { body: {} });
  if (!reply.ok) return syncFailed(reply);
  const { accounts, message, errors = [] } = reply.data;
  // Zero accounts and a missing count are treated alike. The server's own message goes before the
  // general one.
  if (!accounts)
    return {
      tone: 'warning',
      text: message || lang('No Google account connected.', 'Hakuna akaunti ya Google iliyounganishwa.'),
    };
  // Errors beside a finished sync only change the tone to a warning; their details go to the
  // console and not into the status text.
  if (errors.length > 0) console.warn('[gc] sync errors', errors);
  return { tone: errors.length > 0 ? 'warning' : 'success', text: serverSyncText(reply.data) };
}

/** Mirrors the member's own labels as contact groups. Nothing is sent unless every label could be read. */
export async function syncGoogleLabels(tell: Progress): Promise<Status> {
  // Unlike `syncFailed`, this calls `failedWith` without an opening of its own.
  const failed = (failure: Failure): Status => ({ tone: 'danger', text: failureText(failure, failedWith()) });
  tell(lang('Fetching Google Contact groups...', 'Inaleta makundi ya Google Contacts...'));
  const google = await openPeopleApi(lang('Not connected to Google', 'Google haijaunganishwa'));
  if (!google.ok) return failed(google);
  // The group type is asked for because the filter below needs it to tell the member's labels from
  // the system's groups.
  const all = await google.data.groups('name,groupType,memberCount');
  if (!all.ok) return failed(all);

  // A label without a name is dropped, since the name becomes the group's name in the CRM.
  const labels = all.data.filter(({ groupType, name }) => groupType === USER_LABEL && name);
  if (labels.length === 0) {
    // Lists what was found with its type, such as "myContacts(SYSTEM_CONTACT_GROUP)", so that the
    // member sees why nothing matched.
    const found = all.data.map(({ name, groupType }) => `${name}(${groupType})`).join(', ');
    return {
      tone: 'warning',
      text: lang(
        `No user-created labels found. Found ${all.data.length} system groups: ${found}`,
        `Hakuna lebo ulizounda. Makundi ${all.data.length} ya mfumo yamepatikana: ${found}`,
      ),
    };
  }

  tell(
    lang(
      `Found ${counted(labels.length, 'label')}. Fetching members...`,
      `Lebo ${labels.length} zimepatikana. Inaleta wanachama...`,
    ),
  );
  const groups: LabelRecord[] = [];
  // Members are read label by label. All groups are collected before the one request below, so a
  // failure at the third of five labels leaves the CRM as it was.
  for (const { name = '', resourceName = '' } of labels) {
    const label = await google.data.label(resourceName);
    if (!label.ok) return failed(label);
    // A label without members is still sent, with an empty list.
    groups.push({
      groupName: name,
      googleResourceName: resourceName,
      contactSourceIds: label.data.memberResourceNames ?? [],
    });
  }

  tell(lang(`Syncing ${counted(groups.length, 'group')} to CRM...`, `Inasawazisha makundi ${groups.length} na CRM...`));
  const reply = await crmData.call('POST /crm/contact-groups/sync', { body: { groups } });
  if (!reply.ok) return failed(reply);
  // The number shown is the server's, not the number sent; a reply without it shows 0.
  const { synced = 0 } = reply.data;
  return {
    tone: 'success',
    text: lang(`Synced ${counted(synced, 'group')} successfully!`, `Makundi ${synced} yamesawazishwa!`),
  };
}
