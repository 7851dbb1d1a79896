/*
 * Finds the CRM lead behind a phone number and shows it in a bar with its stage, a button to move
 * it on and one to open it. The lookup is a resource keyed by the number, and its reload is shared
 * by the promote button, the opened lead view and other scripts on the page. The CRM's own rules
 * come in through the view, so nothing here decides what the stages are.
 */
import { UserRound } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { LeadView } from './lead-view-slot.ts';

/** The part of a Tanzanian number that every way of writing it shares. */
const SHARED_DIGITS = 9;

/**
 * The server is asked with the last nine digits, so +255 712 345 678 and 0712 345 678 both search
 * for 712345678. Those digits may turn up in other leads as well, so samePhone picks the first
 * real match; with none the result holds undefined.
 */
async function findLead(phone: string, view: LeadView) {
  const q = phone.replaceAll(/\D/g, '').slice(-SHARED_DIGITS);
  const found = await companyData.rows('GET /crm/leads', 'leads?', { query: { q } });
  return mapResult(found, (leads) => leads.find((lead) => view.samePhone(lead.phoneNumber ?? '', phone)));
}

export function LeadBar({ phone, view }: { phone: string; view: LeadView }) {
  const found = useResource(() => findLead(phone, view), [phone]);
  const lead = found.data;

  // For other scripts, which refresh the bar after they change the lead.
  useEffect(() => {
    Object.assign(globalThis, { __vxSmsLead: lead ?? null, __vxSmsRefreshLead: found.reload });
    // Runs before each new assignment and when the bar goes away, so that other scripts never keep
    // a lead that is no longer shown.
    return () => void Object.assign(globalThis, { __vxSmsLead: null, __vxSmsRefreshLead: undefined });
  }, [found, lead]);

  // Stands after the hooks, which must run in the same order on every render. It covers loading, a
  // failed search and a number without a lead alike.
  if (!lead) return null;
  const { leadId, fullName, companyName: company, emailAddress: email, phoneNumber, status } = lead;
  const nextStage = view.nextStatus(status);

  async function promote() {
    await view.noteSend({
      leadId,
      phone: phoneNumber,
      channel: 'sms',
      summary: 'Follow-up from SMS history',
      autopromote: true,
    });
    // Waits for the note to be stored first, since the reload is what brings the new stage into
    // the bar.
    await found.reload();
  }

  const actions = (
    <>
      {nextStage && (
        <Button id="vxSmsPromote" size="small" onClick={promote}>
          {view.stageLabel(nextStage)}
        </Button>
      )}
      <Button
        id="vxSmsOpen360"
        size="small"
        onClick={() =>
          void view.open({
            kind: 'lead',
            id: leadId,
            name: fullName,
            company,
            email,
            phone: phoneNumber,
            status,
            onChanged: found.reload,
          })
        }
      >
        {WORDS.open()}
      </Button>
    </>
  );
  return (
    <Notice id="vxSmsLeadBar" icon={UserRound} title={fullName || lang('Lead', 'Mteja mtarajiwa')} actions={actions}>
      {view.stageLabel(status)}
    </Notice>
  );
}
