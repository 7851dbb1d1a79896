import { holdsWords, searchableText, searchWords } from '#contract/search-text.ts';
import { formatMoney } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { leadStages } from '#widgets/lead-stages.ts';
import { openCrmSmsCompose, openOpportunityDetail, viewLead } from './openers.ts';
import { contacts, dealName, deals, dealStages, leads, personKinds, personTexts, sources, stageOf } from './records.ts';

const MOST_OF_A_KIND = 8;

const dashed = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' - ');

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const words = searchWords(query);
  if (words.length === 0) return [];
  const [allLeads, allContacts, allDeals] = await Promise.all([leads.load(), contacts.load(), deals.load()]);
  // The search then says that it is incomplete, and not that nothing was found.
  if (!allLeads.ok || !allContacts.ok || !allDeals.ok) throw new Error('The CRM records could not be read.');
  const hits = <Row>({ data }: { data: Row[] }, textsOf: (row: Row) => (string | undefined)[]) =>
    data.filter((row) => holdsWords(searchableText(textsOf(row).join(' ')), words)).slice(0, MOST_OF_A_KIND);

  return [
    ...hits(allLeads, personTexts).map((lead) => ({
      title: lead.fullName || '—',
      sub: dashed(lead.companyName, lead.phoneNumber),
      badge: leadStages.label(lead.status),
      open: () => viewLead(lead.leadId),
    })),
    ...hits(allContacts, personTexts).map(({ fullName, companyName, phoneNumber, emailAddress, source }) => ({
      title: fullName || '—',
      sub: dashed(companyName, phoneNumber, emailAddress),
      badge: source ? sources.label(source) : personKinds.label('contact'),
      open: () => (phoneNumber ? openCrmSmsCompose(phoneNumber) : showSection('google-contacts')),
    })),
    ...hits(allDeals, (deal) => [deal.name || deal.opportunityName, deal.companyName, deal.stage]).map((deal) => ({
      title: dealName(deal),
      sub: dashed(deal.companyName || '—', formatMoney(deal.amount ?? 0, deal.currencyCode)),
      badge: dealStages.label(stageOf(deal)),
      open: () => openOpportunityDetail(deal.id),
    })),
  ];
}
