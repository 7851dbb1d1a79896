/*
 * Shows one case in a side drawer whose tabs depend on the member's role. openedCase is the single
 * source for which case and tab are on show: switching a tab calls openCase, and the drawer draws
 * itself again from the new link. The pack is read once per case and follows changes to matters
 * and invoices, and the tabs work from that pack or its resource. showCaseFile keeps one drawer at
 * a time and leaves the case when it closes.
 */
import { useEffect } from 'preact/hooks';
import type { MatterPack } from '#contract/attorneys/case-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed, type Result } from '#core/requests/request.ts';
import { type Resource, useFollow, useResource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { type DialogHandle, mountDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { roleView } from '../access.ts';
import type { CaseLink } from '../case-link.ts';
import { forgetRecentFile, rememberRecentFile } from '../cases/recent-file.ts';
import { clientReportAction } from '../client-reports/report-action.ts';
import { readCase } from '../firm-data.ts';
import { caseStatusTerms } from '../labels/own-terms.ts';
import { caseTitle, clientLabel } from '../labels/record-names.ts';
import { leaveCase, openCase, openedCase } from '../open-case.ts';
import { canSeeAllFieldLog, canViewMatterTab } from '../roles/role-view.ts';
import { tabAction } from './case-actions.tsx';
import { ActivityTab, PartiesTab, TimelineTab } from './history-tabs.tsx';
import { FinanceTab } from './money/finance-tab.tsx';
import { TimeTab } from './money/time-tab.tsx';
import { OverviewTab } from './overview/overview-tab.tsx';
import { DocumentsTab, FilingsTab } from './papers/paper-tabs.tsx';
import { PortalTab } from './portal-tab.tsx';
import { ProceedingsTab } from './proceedings/proceedings-tab.tsx';
import { ComplianceTab, LitigationTab } from './profiles/profile-tabs.tsx';

/**
 * A case that no longer exists counts as a successful read of nothing, so the drawer can say it
 * was not found instead of reporting a failed request. It is also dropped from the recent files,
 * where it would lead nowhere. Other failures pass through unchanged.
 */
async function readPack(matterId: string): Promise<Result<MatterPack | undefined>> {
  const result = await readCase(matterId);
  if (result.ok || result.data.error !== 'matter_not_found') return result;
  forgetRecentFile(matterId);
  return succeed(undefined);
}

function tabsOf(pack: MatterPack, source: Resource<MatterPack | undefined>) {
  const tabs = [
    { id: 'overview', label: WORDS.overview(), content: <OverviewTab pack={pack} source={source} /> },
    { id: 'parties', label: lang('Parties', 'Wahusika'), content: <PartiesTab pack={pack} /> },
    { id: 'litigation', label: lang('Litigation', 'Madai'), content: <LitigationTab pack={pack} /> },
    { id: 'compliance', label: lang('Compliance', 'Uzingatiaji'), content: <ComplianceTab pack={pack} /> },
    { id: 'filings', label: lang('Filings', 'Mawasilisho'), content: <FilingsTab pack={pack} /> },
    { id: 'documents', label: lang('Documents', 'Nyaraka'), content: <DocumentsTab source={source} /> },
    { id: 'hearings', label: lang('Proceedings', 'Vikao'), content: <ProceedingsTab pack={pack} /> },
    { id: 'activity', label: lang('Activity', 'Shughuli'), content: <ActivityTab pack={pack} /> },
    { id: 'time', label: lang('Time', 'Muda'), content: <TimeTab pack={pack} /> },
    { id: 'finance', label: lang('Finance', 'Fedha'), content: <FinanceTab pack={pack} /> },
    { id: 'portal', label: lang('Portal', 'Portal'), content: <PortalTab pack={pack} /> },
    { id: 'timeline', label: lang('Timeline', 'Historia'), content: <TimelineTab pack={pack} /> },
  ];
  // Hidden tabs are removed here, so a link to one finds no match and falls back in CaseFile.
  return tabs.filter(({ id }) => canViewMatterTab(roleView.value, id));
}

function CaseFile({ matterId, tab: linkedTab }: CaseLink) {
  const source = useFollow(
    useResource(() => readPack(matterId)),
    '/attorneys/matters/:matterId',
    '/accounting/invoices',
  );
  const pack = source.data;
  const tabs = pack ? tabsOf(pack, source) : [];
  // Picks the linked tab if the member may see it, else the first visible one. A link to finance,
  // for a role without that tab, lands on overview if that is visible. While the pack is loading
  // there are no tabs, and the linked id is kept so the choice is not lost.
  const { id: tab = linkedTab, label: tabLabel = '' } = tabs.find(({ id }) => id === linkedTab) ?? tabs[0] ?? {};

  // Waits for a loaded pack, because the title and number come from it. It runs again when the tab
  // changes, so the remembered file points at the tab last shown.
  useEffect(() => {
    if (pack)
      rememberRecentFile({ matterId, tab, tabLabel, title: caseTitle(pack.detail), matterNo: pack.detail.matterNo });
  }, [pack, tab]);

  return (
    <RecordDrawer
      id="attMatterFileWs"
      size="wide"
      source={source}
      kind={lang('Case', 'Shauri')}
      missing={lang('Case not found.', 'Shauri halikupatikana.')}
      tab={tab}
      onTab={(next) => openCase(matterId, next)}
      describe={(loaded) => ({
        name: caseTitle(loaded.detail),
        description: dotted(loaded.detail.matterNo, loaded.detail.clientId && clientLabel(loaded.detail.clientId)),
        badge: caseStatusTerms.look(loaded.detail.status),
        actions: [
          tabAction(tab, loaded),
          tab === 'activity' && canSeeAllFieldLog(roleView.value) && clientReportAction(loaded.detail.clientId),
        ],
        tabs,
      })}
    />
  );
}

let drawer: DialogHandle<void> | undefined;

/** The drawer follows `openedCase`: it changes with it, and closes when there is none. */
export async function showCaseFile(): Promise<void> {
  // An open drawer needs no second one: it reads openedCase itself and moves to the new case. peek
  // is enough here, as this check runs once per call.
  if (drawer || !openedCase.peek()) return;
  drawer = mountDialog((close) => {
    // Reading value inside the render subscribes the drawer to the link. The key is the matterId,
    // so another case starts afresh with its own read, while a new tab of the same case keeps the
    // loaded pack.
    const link = openedCase.value;
    if (!link) close();
    return link && <CaseFile key={link.matterId} {...link} />;
  });
  await drawer.outcome;
  // Cleared once the drawer has closed; a handle left here would make the guard above turn away
  // every later call.
  drawer = undefined;
  leaveCase();
}
