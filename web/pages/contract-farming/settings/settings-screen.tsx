/*
 * Draws the farming settings as three tabs: the roles of people, the security policies and the
 * audit trail. The tabs draw from the one farmStore, and Loaded stands between it and the chosen
 * pane. A policy switch goes back through the store: it waits for the load, then
 * toggleSecurityFlag changes the records, and the new value returns to the switch from there. The
 * audit tab is offered only to those who may see the whole trail.
 */
import { useState } from 'preact/hooks';
import type { AuditEvent } from '#contract/farming/oversight.ts';
import type { PolicyFlag } from '#contract/farming/roles.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { badgeColumn, codeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openCustomFields } from '../labour/open.ts';
import { actionOf, actorOf, openAuditDrawer } from '../oversight/audit-drawer.tsx';
import { auditRows } from '../oversight/audit-trail.ts';
import { auditedKinds, auditNote } from '../oversight/audit-words.ts';
import { kept, may } from '../oversight/rights.ts';
import { farmBlob, farmStore } from '../store/farm-store.ts';
import { PeopleRoles } from './people-roles.tsx';
import { toggleSecurityFlag } from './security-changes.ts';

/**
 * Ids made by newRecordId fit whole, as the longest prefix gives "plant-" and 12 more, which is 18
 * characters. A longer id is cut in this column only; the search and the click on a row still use
 * all of it.
 */
const SHOWN_ID_LENGTH = 18;

/**
 * Made once for the module, so that each drawing of the feed gets the same source. It rests on
 * farmStore because the entries are shown along with the farm records.
 */
const trail = joined([farmStore], () => auditRows());

/**
 * Keeps no state of its own. The switch shows the flag as the farm records hold it, so it follows
 * a change made here as well as one that a sync brings in. Without the right to manage settings it
 * is drawn but disabled, and toggleSecurityFlag checks the same right again.
 */
function Policy({ flag, label, hint }: { flag: PolicyFlag; label: string; hint: string }) {
  return (
    <SwitchField
      label={label}
      hint={hint}
      value={farmBlob().security[flag]}
      disabled={!may('settings.manage')}
      onChange={async () => {
        // Until the store has its first copy, farmBlob() answers a blank one and changeFarm
        // throws, so the flag is flipped only after a load that succeeded. After a failed load
        // nothing changes, and the caller gets false.
        const { ok } = await farmStore.load();
        if (ok) toggleSecurityFlag(flag);
        return ok;
      }}
    />
  );
}

function Policies() {
  return (
    <Card title={lang('Security policy', 'Sera ya usalama')}>
      <Policy
        flag="requirePaidActivityDualApproval"
        label={lang(
          'Two approvals for changes to paid activities',
          'Idhini mbili kwa mabadiliko ya shughuli zilizolipwa',
        )}
        hint={lang(
          'The change waits until an accountant and the owner/admin have both approved it.',
          'Badiliko husubiri hadi mhasibu na mmiliki/msimamizi wote waidhinishe.',
        )}
      />
      <Policy
        flag="allowWorkerActivityCreate"
        label={lang('Workers may record activities', 'Wafanyakazi wanaweza kurekodi shughuli')}
        hint={lang(
          'Off, only field officers, managers and the owner/admin record them.',
          'Ikizimwa, maafisa ugani, mameneja na mmiliki/msimamizi pekee huzirekodi.',
        )}
      />
      <Policy
        flag="allowWorkerPaymentRequest"
        label={lang('Workers may request payment', 'Wafanyakazi wanaweza kuomba malipo')}
        hint={lang(
          'A request still needs an accountant or the owner/admin.',
          'Ombi bado huhitaji mhasibu au mmiliki/msimamizi.',
        )}
      />
    </Card>
  );
}

/**
 * The search looks through the stored note as well as the wording that auditNote makes of it, so
 * that either finds the entry. A click hands the drawer the type and id of the record concerned,
 * not the id of the entry.
 */
function AuditFeed() {
  return (
    <RecordList<AuditEvent>
      source={trail}
      rowKey={({ id }) => id}
      searchText={(event) => [
        event.action,
        event.note,
        auditNote(event.note),
        event.actorName,
        event.entityType,
        event.entityId,
      ]}
      columns={[
        textColumn(lang('Action', 'Kitendo'), actionOf, { strong: true, detail: ({ note }) => auditNote(note) }),
        textColumn(lang('By', 'Na'), actorOf, { phone: 'wide' }),
        dateColumn(lang('When', 'Lini'), ({ createdAt }) => createdAt, { withTime: true, phone: 'wide' }),
        {
          ...codeColumn(lang('Record', 'Rekodi'), ({ entityId }) => entityId?.slice(0, SHOWN_ID_LENGTH)),
          phone: 'hidden',
        },
        badgeColumn(WORDS.type(), ({ entityType }) => (entityType ? auditedKinds.look(entityType) : null)),
      ]}
      onRowClick={({ entityType, entityId }) => openAuditDrawer(entityType, entityId)}
      empty={lang('No edit history yet.', 'Bado hakuna mabadiliko.')}
    />
  );
}

/**
 * A function and not a constant, so that lang chooses the labels at each drawing instead of once
 * when the module loads.
 */
function customFieldsMenu() {
  const actions = [
    { label: lang('Workers', 'Wafanyakazi'), run: () => openCustomFields('worker') },
    { label: lang('Projects', 'Miradi'), run: () => openCustomFields('project') },
  ];
  return { label: lang('Custom Fields', 'Sehemu Maalum'), actions };
}

/**
 * The keys are also the values of the tabs and the type of the `pane` state, so a new pane needs
 * an entry here and an option in View.
 */
const PANES = { roles: PeopleRoles, policies: Policies, audit: AuditFeed };

export function View() {
  useFresh(farmStore);
  // Starts on a tab that is offered whatever the member's rights.
  const [pane, setPane] = useState<keyof typeof PANES>('roles');
  const Pane = PANES[pane];
  return (
    <Screen
      moreActions={[kept(customFieldsMenu())]}
      id="cf-tab-settings"
      title={lang('Farming Settings', 'Mipangilio ya Kilimo')}
    >
      <Tabs
        label={WORDS.settings()}
        value={pane}
        onChange={setPane}
        options={[
          { value: 'roles', label: lang('Roles', 'Majukumu') },
          { value: 'policies', label: lang('Policies', 'Sera') },
          may('audit.view_all') && { value: 'audit', label: lang('Audit trail', 'Kumbukumbu za ukaguzi') },
        ]}
      />
      <Loaded resource={farmStore}>{() => <Pane />}</Loaded>
    </Screen>
  );
}
