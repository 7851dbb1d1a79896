/*
 * Opens the form that generates a BOT return and sends it with the details of the institution.
 * Settings, branches and team are read before the form opens, because its starting values are
 * computed from them. Without a region and district for the head office no form opens; the member
 * is told where to set them or is taken there. The institution's details are not fields of the
 * form: they are fixed at opening and joined to the typed values on submit.
 */
import { addMonths, today } from '#contract/calendar-day.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { branches } from '#core/session/locations.ts';
import { actingUserId, companyName } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { rememberedInstitution } from '#features/microfinance/papers/branding.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { MonthField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxAlert, vxConfirm } from '#ui/overlay/questions.tsx';
import { mayOpen } from '../access.ts';
import { errorAndReason } from '../lending-data.ts';
import { reportRequests } from '../reports/report-data.ts';

/**
 * The name falls back from the settings to the company's name and then to a fixed text, so it is
 * never empty. Region and district have no fallback, since a made-up place would get past the
 * check in openReturnForm.
 */
function institutionOf(settings: TenantSettings) {
  return {
    institutionName: settingText(settings, 'mfInstitutionName', 'companyName') || companyName() || 'Taasisi ya Mikopo',
    physicalAddress: settingText(settings, 'mfOfficeAddress', 'companyAddress', 'address') || 'Tanzania',
    hqRegion: settingText(settings, 'mfHqRegion'),
    hqDistrict: settingText(settings, 'mfHqDistrict'),
  };
}

function isLoanOfficer({ roles, role }: TeamMember): boolean {
  // The single role counts only when there is no roles list. The pattern is not anchored, so a
  // longer role name that contains loan_officer counts too.
  return (roles ?? [role]).some((held) => /loan_officer|credit_officer/.test(held));
}

async function askForHeadOffice(): Promise<void> {
  const title = lang('Head-office location required', 'Eneo la makao makuu linahitajika');
  const message = lang(
    'A return needs the region and district of your head office. An administrator sets them in Settings, under General.',
    'Ripoti inahitaji mkoa na wilaya ya makao makuu. Msimamizi huviweka kwenye Mipangilio, sehemu ya Jumla.',
  );
  // A member who may not open Settings gets only the message, as a button leading there would be
  // of no use.
  if (!mayOpen('settings')) return vxAlert(message, { title });
  const okText = lang('Open Settings', 'Fungua Mipangilio');
  // The focus value tells the settings section which part to bring forward; declining leaves the
  // member where they are.
  if (await vxConfirm(message, { title, okText })) goToSection('settings', { focus: 'hq-location' });
}

export async function openReturnForm(): Promise<void> {
  // Settings are reloaded and not taken from memory, so a head office that was set a moment ago is
  // seen.
  const read = await forDialog(Promise.all([tenantSettings.reload(), branches.load(), teamMembers.load()]));
  if (!read) return;
  const [settings, places, team] = read;
  // Only the settings are essential. If branches or team fail to load, the form still opens and
  // the member can type the counts.
  if (!settings.ok) return toast(failureText(settings, errorAndReason()), 'error');
  const institution = institutionOf(settings.data);
  // Both parts are needed: a region without a district also leads to the request for the head
  // office.
  if (!institution.hqRegion || !institution.hqDistrict) return askForHeadOffice();

  // A failed read of the team gives an empty list, so staff and loan officers both start at 0.
  const members = team.ok ? team.data : [];
  // The period starts as last month: from a day in March, addMonths goes back to February and
  // slice keeps the first seven characters, the year and month. The licence number comes from the
  // settings, then from the remembered one, and is otherwise left blank to type. Cost figures
  // start at 0 because they are not read from anywhere here.
  void openFormDialog({
    id: 'modal-generate-bot',
    title: lang('Generate BOT return', 'Tengeneza ripoti ya BOT'),
    description: lang(
      'The portfolio and its income come from your records.',
      'Mikopo na mapato yake vinatoka kwenye rekodi zako.',
    ),
    submitLabel: lang('Generate', 'Tengeneza'),
    initial: {
      period: addMonths(today(), -1).slice(0, 7),
      licenseNumber: settingText(settings.data, 'mfBotLicenseNumber') || rememberedInstitution.license.read() || '',
      branchCount: places.ok ? places.data.length : 0,
      totalStaffCount: members.length,
      loanOfficerCount: members.filter(isLoanOfficer).length,
      openingGrossLoanPortfolio: 0,
      personnelCosts: 0,
      otherOperatingExpenses: 0,
      loanLossProvisionExpense: 0,
    },
    // The institution is spread after the typed values, so its fields would win over form fields
    // of the same name. The acting user is read at the moment of sending. The EVERY_BRANCH headers
    // go with the request because a return covers the institution and not one branch.
    submit: (values) =>
      reportRequests.call('POST /mf/bot-returns/generate', {
        body: { ...values, ...institution, generatedByUserId: actingUserId() },
        headers: EVERY_BRANCH,
      }),
    failure: errorAndReason(),
    // Names the period from the server's answer, not the one typed in the form.
    success: ({ reportingPeriod }) =>
      lang('Report generated! Period: ', 'Ripoti imetengenezwa! Kipindi: ') + reportingPeriod,
    body: ({ fields }) => (
      <>
        <MonthField
          id="bot-period"
          label={lang('Reporting period', 'Kipindi cha ripoti')}
          field={fields.period}
          required
        />
        <TextField
          id="bot-license"
          label={lang('BOT licence number', 'Namba ya leseni ya BOT')}
          field={fields.licenseNumber}
        />
        <FieldSet legend={lang('Branches and staff', 'Matawi na wafanyakazi')} columns={3}>
          <NumberField id="bot-branches" label={lang('Branches', 'Matawi')} field={fields.branchCount} min={0} whole />
          <NumberField
            id="bot-staff"
            label={lang('Staff', 'Wafanyakazi')}
            field={fields.totalStaffCount}
            min={0}
            whole
          />
          <NumberField
            id="bot-officers"
            label={lang('Loan officers', 'Maafisa mikopo')}
            field={fields.loanOfficerCount}
            min={0}
            whole
          />
        </FieldSet>
        <FieldSet legend={lang('Figures of the period', 'Takwimu za kipindi')}>
          <MoneyField
            id="bot-opening-glp"
            label={lang('Opening portfolio', 'Mikopo mwanzoni')}
            field={fields.openingGrossLoanPortfolio}
          />
          <MoneyField
            id="bot-personnel-costs"
            label={lang('Personnel costs', 'Gharama za wafanyakazi')}
            field={fields.personnelCosts}
          />
          <MoneyField
            id="bot-other-costs"
            label={lang('Other operating expenses', 'Gharama nyingine')}
            field={fields.otherOperatingExpenses}
          />
          <MoneyField
            id="bot-loan-loss"
            label={lang('Loan loss provision', 'Tengo la mikopo')}
            field={fields.loanLossProvisionExpense}
          />
        </FieldSet>
      </>
    ),
  });
}
