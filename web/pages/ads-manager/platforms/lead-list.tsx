/*
 * Shows the newest lead form responses for the platform of one connection, and lets the member
 * pull more from it. Rows come from the shared lead list and are narrowed here, while a click
 * opens a drawer with the complete lead. The pull asks the server to sync the connection and
 * reports how many leads came in and how many went on to the CRM.
 */
import { Download } from 'lucide-preact';
import { type AdsConnection, type AdsLead, platformLabel } from '#contract/ads-manager/account.ts';
import { inOrder } from '#contract/in-order.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { adsData } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { runAds } from '../frame/failures.ts';
import { openInfoDrawer, stampText } from '../frame/info-drawer.tsx';

const MOST_LEADS = 50;

const formWord = () => lang('Form', 'Fomu');
/**
 * The CRM id alone decides the state, so the column, its colour and the drawer agree.
 */
const crmState = ({ crmLeadId }: AdsLead) => (crmLeadId ? lang('Synced', 'Imesawazishwa') : lang('Local', 'Hapa tu'));

/**
 * The title takes the first filled value of name, email and phone, and a general word if all are
 * empty. The creation time prefers the one that came with the lead and falls back to createdAt.
 */
function openLeadDrawer(lead: AdsLead) {
  return openInfoDrawer(() => ({
    kind: lang('Lead form response', 'Jibu la fomu'),
    title: lead.fullName || lead.email || lead.phone || lang('Lead', 'Mteja mtarajiwa'),
    rows: [
      [ADS_WORDS.platform(), platformLabel(lead.platform)],
      [formWord(), lead.formName || lead.formId],
      [WORDS.email(), lead.email],
      [WORDS.phone(), formatPhone(lead.phone)],
      [lang('Company', 'Kampuni'), lead.companyName],
      [lang('CRM status', 'Hali ya CRM'), crmState(lead) + (lead.crmLeadId ? `: ${lead.crmLeadId}` : '')],
      [ADS_WORDS.created(), stampText(lead.createdTime ?? lead.createdAt)],
    ],
    raw: lead,
  }));
}

/**
 * Counts missing from the reply are taken as 0. A reply with 3 created and 2 pushed gives "Wapya 3
 * · 2 wamepelekwa CRM" in Swahili.
 */
const pullLeads = (connectionId: string) =>
  runAds(
    () => adsData.call('POST /ads-manager/leads/sync', { body: { connectionId } }),
    ({ created = 0, pushedToCrm = 0 }) =>
      lang(
        `${counted(created, 'new lead')} · ${pushedToCrm} sent to the CRM`,
        `Wapya ${created} · ${pushedToCrm} wamepelekwa CRM`,
      ),
  );

export function LeadList({ connection: { platform, connectionId } }: { connection: AdsConnection }) {
  // The filter comes before the cut, so leads of other platforms take no places: of 70 rows with
  // 55 on this platform, the newest 50 remain. The filter also makes a new array, which matters
  // because sort works in place and would otherwise reorder the shared list. The second lead is
  // passed first to turn the order round to newest first.
  const newest = (rows: AdsLead[]) =>
    rows
      .filter((lead) => lead.platform === platform)
      .sort((first, second) => inOrder(second.createdTime, first.createdTime))
      .slice(0, MOST_LEADS);
  // The row key is the whole lead as JSON, so leads that differ in any field get different keys.
  return (
    <RecordList<AdsLead>
      id="leadList"
      heading={lang('Leads', 'Wateja watarajiwa')}
      source={partOf(adsData.useList('GET /ads-manager/leads', 'leads?'), newest)}
      rowKey={(lead) => JSON.stringify(lead)}
      search={false}
      emptyAction={false}
      actions={
        <Button size="small" icon={Download} onClick={() => pullLeads(connectionId)}>
          {lang('Pull leads', 'Pokea majibu')}
        </Button>
      }
      columns={[
        textColumn(WORDS.name(), ({ fullName }) => fullName, {
          strong: true,
          detail: ({ companyName }) => companyName,
        }),
        textColumn(lang('Contact', 'Mawasiliano'), ({ email, phone }) => email || phone),
        textColumn(formWord(), ({ formName, formId }) => formName || formId),
        dateColumn(lang('When', 'Lini'), ({ createdTime }) => createdTime),
        badgeColumn('CRM', (lead) => ({ label: crmState(lead), tone: lead.crmLeadId ? 'success' : 'neutral' })),
      ]}
      onRowClick={openLeadDrawer}
      empty={lang('No lead form responses yet.', 'Bado hakuna majibu ya fomu.')}
    />
  );
}
