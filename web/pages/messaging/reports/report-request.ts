/*
 * Turns the choices made on the report screen into requests. missingChoice is asked first, since
 * the request functions do not check for an empty campaign or phone themselves. previewReport then
 * fetches the report as JSON, while downloadReport builds an address and hands it to the
 * authenticated file download. Both take their dates and names from reportQuery, so a preview and
 * a file cover the same period.
 */
import type { DeliveryReport, ReportQuery } from '#contract/messaging/sms-requests.ts';
import { lang } from '#core/language.ts';
import { addressOf } from '#core/requests/call.ts';
import type { Result } from '#core/requests/request.ts';
import { downloadAuthenticatedFile } from '#core/session/authenticated-links.ts';
import { companyName, memberName, tenantId } from '#core/session/session-store.ts';
import { messagingData } from '#features/messaging-data.ts';

export interface ReportChoice {
  kind: 'campaigns' | 'campaign' | 'recipient';
  campaignId: string;
  phone: string;
  from: string;
  to: string;
}

/** What must be chosen before anything is asked. */
export function missingChoice({ kind, campaignId, phone }: ReportChoice): string | false {
  if (kind === 'campaign' && !campaignId) return lang('Pick a campaign first.', 'Chagua kampeni kwanza.');
  // Gives false when nothing is missing, including for the kind campaigns, which needs no further
  // choice. A phone of spaces only counts as missing.
  return kind === 'recipient' && !phone.trim() && lang('Search for a person first.', 'Tafuta mtu kwanza.');
}

/**
 * An empty day stays an empty string, leaving that end open. A chosen day is stretched to its
 * first or last millisecond in UTC, so both end days are included in full.
 */
function reportQuery({ from, to }: ReportChoice, format: string): ReportQuery {
  return {
    format,
    from: from && `${from}T00:00:00.000Z`,
    to: to && `${to}T23:59:59.999Z`,
    companyName: companyName(),
    preparedBy: memberName(),
  };
}

function askFor(choice: ReportChoice) {
  const query = reportQuery(choice, 'json');
  if (choice.kind === 'campaigns') return messagingData.call('GET /bulk-sms/reports/campaigns', { query });
  if (choice.kind === 'campaign')
    return messagingData.call('GET /bulk-sms/reports/campaigns/:campaignId', { params: choice, query });
  return messagingData.call('GET /bulk-sms/reports/recipients/:phone', {
    params: { phone: choice.phone.trim() },
    query,
  });
}

/**
 * A reply that succeeded but carries no report is turned into a failure with empty data, so a
 * caller that sees ok can rely on data being a report.
 */
export async function previewReport(choice: ReportChoice): Promise<Result<DeliveryReport>> {
  const result = await askFor(choice);
  if (!result.ok) return result;
  const report = 'report' in result.data && result.data.report;
  return report ? { ...result, data: report } : { ...result, ok: false, data: {} };
}

/** Rejects when there is no file. */
export async function downloadReport(choice: ReportChoice, format: string): Promise<void> {
  // The tenant is put into the query here because the address is built directly and does not go
  // through messagingData.call.
  const query = { tenantId: tenantId(), ...reportQuery(choice, format) };
  const params = { ...choice, phone: choice.phone.trim() };
  // All three addresses are built before the kind picks one, so params is filled even when the
  // campaign or phone is empty and its address goes unused.
  const address = {
    campaigns: addressOf('GET /bulk-sms/reports/campaigns', { query }),
    campaign: addressOf('GET /bulk-sms/reports/campaigns/:campaignId', { params, query }),
    recipient: addressOf('GET /bulk-sms/reports/recipients/:phone', { params, query }),
  }[choice.kind];
  await downloadAuthenticatedFile(address, `report.${format}`, { serverNames: true });
}
