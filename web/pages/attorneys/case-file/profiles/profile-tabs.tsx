/*
 * Shows a case's court details and compliance details as two tabs. Each builds its complete list
 * of labelled facts from the pack, even if the profile is absent, and drops the unfilled ones just
 * before display. What fileState reports decides between that list and an invitation to fill the
 * profile in. The compliance tab adds a reminder button and the reminder log.
 */
import { now } from '#contract/clock.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { may } from '../../access.ts';
import { shownName } from '../../labels/human-label.ts';
import { countries } from '../../labels/terms.ts';
import { teamMemberName } from '../../pickers/team.ts';
import { EmptyTab, fileState, type TabProps } from '../case-actions.tsx';
import { courtTerms, renewalFrequencies } from '../case-terms.ts';
import { remindAction, ReminderLog } from '../proceedings/reminder-log.tsx';

/**
 * A value of '—' counts as unfilled, just like '' or undefined, so no row shows a bare dash.
 */
const filled = (facts: Fact[]) => facts.filter(({ value }) => value && value !== '—');

export function LitigationTab({ pack }: TabProps) {
  // The facts are built before fileState is asked, so the {} default is needed: without it, a case
  // that has no profile would fail at the first lookup.
  const { litigation = {} } = pack;
  // A missing or empty country is labelled as 'TZ', the same code that the edit form falls back
  // to.
  const facts = [
    { label: lang('Case number', 'Namba ya shauri'), value: shownName(litigation.caseNumber) },
    { label: lang('Court name', 'Jina la mahakama'), value: shownName(litigation.courtName) },
    { label: lang('Court level', 'Ngazi ya mahakama'), value: courtTerms.label(litigation.courtLevel) },
    { label: lang('Registry', 'Masjala'), value: litigation.registry },
    { label: lang('Division', 'Divisheni'), value: courtTerms.label(litigation.division) },
    { label: lang('Judge', 'Jaji'), value: shownName(litigation.judgeName) },
    { label: lang('Nature of claim', 'Aina ya dai'), value: shownName(litigation.natureOfClaim), wide: true },
    { label: lang('Country', 'Nchi'), value: countries.label(litigation.countryCode || 'TZ') },
  ];
  // The choice rests on hasLitigation and not on the number of facts left, because the country has
  // a code to label even when nothing was entered.
  return (
    <Card
      title={lang('Court file', 'Jalada la mahakama')}
      description={lang(
        'Court lists follow the selected country pack (TZ / KE / RW).',
        'Orodha za mahakama hufuata nchi iliyochaguliwa (TZ / KE / RW).',
      )}
    >
      {fileState(pack).hasLitigation ? (
        <Facts facts={filled(facts)} />
      ) : (
        <EmptyTab pack={pack} tab="litigation">
          {lang(
            'No court file details yet. Add the case number and registry to orient the team.',
            'Bado hakuna taarifa za jalada. Weka namba ya shauri na masjala ili kuielekeza timu.',
          )}
        </EmptyTab>
      )}
    </Card>
  );
}

export function ComplianceTab({ pack }: TabProps) {
  const { compliance = {}, detail } = pack;
  // The '' default is falsy, so a profile without an id also rules out the reminder below.
  const { complianceId = '', renewalAt, institutions = [] } = compliance;
  const { hasCompliance } = fileState(pack);
  // A reminder needs a profile id, a renewal still ahead, a client on the case and the right to
  // write compliance. The comparison is strict and made at render time: a renewal due at this very
  // moment gets no button, nor does a date that cannot be parsed, since comparing it gives false.
  const mayRemind =
    complianceId && renewalAt && new Date(renewalAt) > now() && detail.clientId && may('compliance.write');
  // All institutions share one row, joined by dotted; with none stored, dotted is called without
  // arguments.
  const facts = [
    { label: lang('Engagement subtype', 'Aina ya kazi'), value: shownName(compliance.engagementSubtype) },
    { label: lang('Institutions', 'Taasisi'), value: dotted(...institutions.map(shownName)) },
    { label: lang('Next renewal', 'Uhuishaji ujao'), value: formatDateTime(renewalAt) },
    { label: lang('Frequency', 'Mzunguko'), value: renewalFrequencies.label(compliance.renewalFrequency) },
    { label: lang('Country', 'Nchi'), value: countries.label(compliance.countryCode || 'TZ') },
    { label: lang('Responsible', 'Mhusika mkuu'), value: teamMemberName(compliance.responsibleUserId) },
    { label: WORDS.notes(), value: shownName(compliance.notes), wide: true },
  ];
  // The log sits outside the card and depends on hasCompliance too, so an empty profile shows the
  // invitation alone.
  return (
    <>
      <Card
        title={lang('Compliance profile', 'Wasifu wa uzingatiaji')}
        description={lang(
          'For regulatory, licensing, and advisory cases — track institutions and renewal dates.',
          'Kwa kazi za udhibiti, leseni na ushauri — fuatilia taasisi na tarehe za kuhuisha.',
        )}
        actions={mayRemind && <ActionButtons actions={[remindAction('compliance_reminder', complianceId)]} />}
      >
        {hasCompliance ? (
          <Facts facts={filled(facts)} />
        ) : (
          <EmptyTab pack={pack} tab="compliance">
            {lang(
              'No compliance profile yet. Add the subtype, institutions, and next renewal.',
              'Bado hakuna wasifu wa uzingatiaji. Weka aina, taasisi na uhuishaji ujao.',
            )}
          </EmptyTab>
        )}
      </Card>
      {hasCompliance && <ReminderLog pack={pack} />}
    </>
  );
}
