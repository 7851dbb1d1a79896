/*
 * Turns a lead into a printable profile and opens it. printLead passes the lead through readLead,
 * leadProfile arranges the result as document data, and openHtmlDocument takes it from there. The
 * headings and labels of the document are fixed English, unlike the error message, which goes
 * through lang.
 */
import type { ListedLead } from '#contract/crm/people-requests.ts';
import type { DocumentData } from '#contract/documents/document-data.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { openHtmlDocument } from '#documents/document-print.ts';
import { formatCurrency, formatDate } from '#documents/text/print-formats.ts';
import { readLead } from '#features/crm-data.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { toast } from '#ui/feedback/toast.tsx';

/**
 * An empty string, false and undefined all print as a dash. Taking false lets a caller write the
 * null check in place, and a probability of 0 still prints as '0%' because it is already text
 * here.
 */
const row = (label: string, value: string | false | undefined) => ({ label, value: value || '—' });

function leadProfile(lead: ListedLead): DocumentData {
  const { expectedValue, probability, assignedToUserId } = lead;
  // When no loaded team member matches, the row falls back to the user id, so an assigned lead
  // does not print as unassigned.
  const owner = assignedToUserId && teamMembers.data?.find(({ userId }) => userId === assignedToUserId);
  const number = lead.leadNumber || lead.leadId;
  return {
    documentType: 'lead-profile',
    title: 'Lead Profile',
    referenceNumber: number || 'Lead',
    statusLabel: inWords(lead.status),
    tenantId: tenantId(),
    counterparty: {
      label: 'Lead / Contact',
      name: lead.fullName || 'Lead',
      lines: [lead.companyName, lead.emailAddress, lead.phoneNumber, lead.address, lead.city].flatMap(
        (line) => line || [],
      ),
    },
    metaRows: [
      row('Lead Number', number),
      row('Source', inWords(lead.source ?? '')),
      row('Pipeline Stage', inWords(lead.stage || lead.status || '')),
      row('Assigned To', owner ? memberDisplayName(owner) : assignedToUserId),
    ],
    detailSections: [
      {
        title: 'Commercial Overview',
        rows: [
          row('Expected Value', expectedValue != null && formatCurrency(expectedValue, lead.currencyCode)),
          row('Probability', probability != null && `${probability}%`),
          row('Next Follow Up', formatDate(lead.nextFollowUpAt)),
        ],
      },
    ],
    notesTitle: 'Notes',
    notes: lead.notes ?? '',
    footerText: '',
  };
}

/**
 * The document is built inside the try as well, so an error while arranging the data also ends in
 * the message instead of a rejected promise.
 */
export async function printLead(lead: ListedLead): Promise<void> {
  try {
    await openHtmlDocument(leadProfile(readLead(lead)));
  } catch {
    toast(lang('Could not open print preview', 'Imeshindwa kufungua onyesho la kuchapisha'), 'error');
  }
}
