/*
 * Settles which company a tab goes on with after the session has moved to another one. Going back
 * runs a full company switch, while staying only notes the session's company for this tab.
 */
import { lang } from '#core/language.ts';
import { companyName, tenantId } from '#core/session/session-store.ts';
import { noteTabCompany } from '#core/session/tab-company.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { memberCompanies, switchCompany } from './company-switch.ts';

/** Another tab has switched company. Whoever goes on here must know into whose books he types. */
export async function askWhichCompany(left: string): Promise<void> {
  const known = await memberCompanies.load();
  const before = known.ok && known.data.find((company) => company.tenantId === left);
  // The name falls back to the id, then to an empty string when the list could not be read. In
  // that last case the question is still asked, with 'another company' in place of the name.
  const [here, there] = [companyName(), before ? before.displayName || left : ''];
  // Somebody else has signed in.
  if (known.ok && !before) return noteTabCompany(tenantId());
  const question = lang(
    `You were working in ${there || 'another company'} here, and have switched to ${here} in another tab.`,
    `Hapa ulikuwa kwenye ${there || 'kampuni nyingine'}, na umebadili kwenda ${here} kwenye kichupo kingine.`,
  );
  const goesBack = await vxConfirm(question, {
    title: lang('Which company?', 'Kampuni gani?'),
    okText: there ? lang(`Back to ${there}`, `Rudi ${there}`) : lang('Go back', 'Rudi'),
    cancelText: lang(`Stay in ${here}`, `Baki ${here}`),
  });
  if (goesBack) await switchCompany(left);
  else noteTabCompany(tenantId());
}
