import { LEAD_STATUSES } from '#contract/crm/lead.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Template } from '../data-import/template.ts';
import type { RecordType } from './rows-to-contacts.ts';

const SAMPLE_ROWS = [
  {
    fullName: 'Asha Mwinyi',
    phone: '0712 345 678',
    email: 'asha@example.com',
    company: 'Mwinyi Traders',
    jobTitle: 'Director',
    source: 'Referral',
    stage: 'qualified',
  },
  { fullName: 'Juma Mrisho', phone: '0754 000 111' },
];

/** The headers stay in English in both languages, so that a file can pass between colleagues. */
export function contactTemplate(type: RecordType): Template {
  const personColumns = [
    { key: 'fullName', label: 'Full Name', required: true, hint: lang("The person's name", 'Jina la mtu') },
    {
      key: 'phone',
      label: 'Phone',
      hint: lang('A foreign number needs its country code', 'Namba ya nje iwe na msimbo wa nchi'),
    },
    { key: 'email', label: 'Email' },
    { key: 'company', label: 'Company' },
    { key: 'jobTitle', label: 'Job Title' },
    { key: 'notes', label: 'Notes' },
  ];
  const pipelineColumns = [
    { key: 'source', label: 'Source', hint: lang('Where the lead came from', 'Mteja mtarajiwa alikotoka') },
    { key: 'stage', label: 'Stage', hint: LEAD_STATUSES.join(', ') },
  ];
  const isLead = type === 'lead';

  return {
    columns: isLead ? [...personColumns, ...pipelineColumns] : personColumns,
    sampleRows: SAMPLE_ROWS,
    fileName: `vexla-${type}s-template`,
    sheetName: isLead ? 'Leads' : 'Contacts',
    heading: isLead ? lang('Leads import', 'Kuingiza wateja watarajiwa') : lang('Contacts import', 'Kuingiza anwani'),
    instructions: [
      lang(
        '1. Replace the sample rows with one row for each person.',
        '1. Futa mifano, kisha weka mstari mmoja kwa kila mtu.',
      ),
      lang('2. Do not rename the columns.', '2. Usibadilishe majina ya safu.'),
      lang('3. A phone number that is already there is skipped.', '3. Namba ya simu iliyopo tayari hurukwa.'),
    ],
    hintHeading: WORDS.notes(),
    leastWidth: () => 16,
    instructionWidths: [14, 10, 72],
  };
}
