/*
 * Sets out how a project's profit is made up: the contract value, the approved changes, the actual
 * cost and the profit itself. The contract value comes from the project record and the other
 * amounts arrive ready in `figures`, so nothing is added up here. Each amount passes through
 * `money`, which shows a missing figure as a dash and zero as 0.
 */
import type { Project, ProjectFigures } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { gainTone } from '#ui/theme/tone.ts';
import { money } from '../project-columns.tsx';
import { PROJECT_WORDS } from '../project-terms.ts';

export function ProfitCard({ project, figures }: { project: Project; figures: ProjectFigures }) {
  // An undefined profit shows as a dash and takes no tone, because `gainTone` is called only when
  // there is a value.
  const { profit } = figures;
  return (
    <Card
      title={`${PROJECT_WORDS.profit()} (TZS)`}
      description={lang(
        'The contract and its approved changes, less the cost so far.',
        'Mkataba na mabadiliko yaliyoidhinishwa, ukitoa gharama hadi sasa.',
      )}
    >
      <Facts
        layout="rows"
        facts={[
          { label: PROJECT_WORDS.contract(), value: money(project.contractValue) },
          { label: lang('Approved changes', 'Mabadiliko yaliyoidhinishwa'), value: money(figures.approvedVariations) },
          { label: PROJECT_WORDS.actualCost(), value: money(figures.actualCost) },
          {
            label: PROJECT_WORDS.profit(),
            value: money(profit),
            strong: true,
            tone: profit === undefined ? undefined : gainTone(profit),
          },
        ]}
      />
    </Card>
  );
}
