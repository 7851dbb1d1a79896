/*
 * Shows the editor for a scorecard: a name, a table of weighted criteria and a button that has the
 * AI fill them in. It keeps no state of its own; fieldsOf splits the draft into fields, and the
 * inputs and the generate button write through these to the caller's draft. The footer total
 * follows from the criteria on each render.
 */
import type { GeneratedCriterion } from '#contract/recruiting/library-requests.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { fieldsOf, type Field } from '#ui/form/field.ts';
import { PercentField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { GenerateButton, type JobBrief, titleForAi } from './generate-button.tsx';
import { criterionDraft, defaultScorecardName, type ScorecardDraft } from './scorecard-draft.ts';

export function ScorecardBuilder({ draft, brief }: { draft: Field<ScorecardDraft>; brief: JobBrief }) {
  const { name, criteria } = fieldsOf(draft);
  // For information only: nothing in this component holds the sum at 100. The four default
  // criteria of 25 show 100%, and a newly added row leaves the total as it was, since its weight
  // is 0.
  const total = criteria.value.reduce((sum, { weight }) => sum + weight, 0);
  const headers = {
    label: lang('Criterion', 'Kigezo'),
    description: lang('What to look for', 'Cha kuangalia'),
    weight: lang('Weight', 'Uzito'),
  };

  async function generate() {
    // titleForAi supplies a general word when the job has no title yet, so generation also works
    // early on.
    const body = { jobTitle: titleForAi(brief), jobDescription: brief.jobDescription };
    const result = await hrData.call('POST /ai-agent/recruiting/generate-scorecard', { body });
    // The reply calls its list criteria, while GenerateButton reads items. The list is renamed
    // here and the rest of the reply, such as a name, passes through unchanged.
    return mapResult(result, ({ criteria: items, ...reply }) => ({ ...reply, items }));
  }

  // The placeholder shows the name that scorecardBody will use if the field stays blank, because
  // both come from defaultScorecardName with the job title. Headers are reused as the aria-label
  // of their cells, as the inputs have no visible label.
  return (
    <>
      <Row>
        <GenerateButton
          id="wz-sc-ai"
          request={generate}
          success={lang('Scorecard generated', 'Kadi ya alama imeundwa')}
          name={name}
          entries={criteria}
          entriesFrom={(generated: GeneratedCriterion[]) => generated.map(criterionDraft)}
        />
      </Row>
      <TextField
        label={lang('Scorecard name', 'Jina la kadi ya alama')}
        placeholder={defaultScorecardName(brief.jobTitle)}
        field={name}
      />
      <RowsField
        aria-label={lang('Criteria', 'Vigezo')}
        field={criteria}
        reorder
        newRow={() => ({ label: '', weight: 0, description: '' })}
        addLabel={lang('Add criterion', 'Ongeza kigezo')}
        footer={lang(`Total weight ${total}%`, `Jumla ya uzito ${total}%`)}
        columns={[
          { header: headers.label, cell: (row) => <TextField aria-label={headers.label} field={row.label} /> },
          {
            header: headers.description,
            wideOnPhones: true,
            cell: (row) => <TextField aria-label={headers.description} field={row.description} />,
          },
          {
            header: headers.weight,
            width: '96px',
            cell: (row) => <PercentField aria-label={headers.weight} field={row.weight} />,
          },
        ]}
      />
    </>
  );
}
