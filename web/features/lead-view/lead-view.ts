/*
 * Opens the person drawer, either for a person the caller already describes or for one looked up
 * by e-mail address, and publishes these actions through leadView and as a global. The drawer's
 * module is imported at the moment it is needed. installLeadView has to run first if the drawer is
 * to get the page's e-mail writer as its default.
 */
import { lang } from '#core/language.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { leadView } from '#documents/sms-history/lead-view-slot.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import type { ShownPerson } from './history.ts';
import { findLead, nextStatus, noteSend, samePhone } from './lead-services.ts';

let pageComposer: ShownPerson['onEmail'];

export async function openPersonDrawer(person: ShownPerson): Promise<void> {
  // The spread comes last, so a person who brings an onEmail of their own replaces the page's
  // composer.
  void (await forDialog(import('./lead-drawer.tsx')))?.showLeadDrawer({ onEmail: pageComposer, ...person });
}

async function openByEmail(
  email: string,
  extra: Pick<ShownPerson, 'name' | 'phone' | 'onChanged'> = {},
): Promise<void> {
  const found = await forDialog(findLead({ email }));
  if (!found) return undefined;
  if (!found.ok && isNetworkFailure(found)) return toast(lang('Network error', 'Hitilafu ya mtandao'), 'error');
  // A failure other than a network one, or a lookup without data, still opens the drawer, as a
  // contact named by extra.name or else by the address itself.
  if (!found.ok || !found.data)
    return openPersonDrawer({ ...extra, kind: 'contact', name: extra.name || email, email });
  const {
    leadId: id,
    fullName: name,
    companyName: company,
    emailAddress = email,
    phoneNumber: phone,
    status,
    nextFollowUpAt: followUp,
  } = found.data;
  return openPersonDrawer({
    kind: 'lead',
    id,
    name,
    company,
    email: emailAddress,
    phone,
    status,
    followUp,
    onChanged: extra.onChanged,
  });
}

const VexlaLead360 = {
  open: openPersonDrawer,
  openByEmail,
  noteSend,
  samePhone,
  nextStatus,
  stageLabel: leadStages.label,
};

/** Offers the drawer to the whole page, with the page's own way of writing an e-mail. */
export function installLeadView(writeEmail: ShownPerson['onEmail']): void {
  pageComposer = writeEmail;
  leadView.value = VexlaLead360;
  Object.assign(globalThis, { VexlaLead360 });
}
