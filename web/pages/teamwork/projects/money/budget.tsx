/*
 * Shows what a project may spend against what it has spent, and edits the budget per cost code.
 * The screen reads two resources: the project's figures feed the cards on top and the profit card,
 * and the budget lines feed the table. Editing reads the lines afresh before the form opens, so
 * the form does not start from what the screen happens to hold. Blank and zero are kept apart
 * throughout: blank means that no budget is set.
 */
import { Pencil, ReceiptText, Scale, Tags, TrendingDown, Wallet } from 'lucide-preact';
import { useLayoutEffect } from 'preact/hooks';
import { type BudgetLine, COST_CODES, type CostCode, currentBudget } from '#contract/teamwork/project-money.ts';
import { type Project, type ProjectFigures, UNTAGGED } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { figureColumn } from '../project-columns.tsx';
import { may } from '../project-data.ts';
import { FormNote, refusedAs, savedKeeping } from '../project-forms.tsx';
import { ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { costCodes, PROJECT_WORDS } from '../project-terms.ts';
import { costTagModal } from './cost-tagging.tsx';
import { ProfitCard } from './profit-card.tsx';

/**
 * Used for both the button and the dialog title, so the two read alike.
 */
const setBudgetLabel = () => lang('Set budget', 'Weka bajeti');

/**
 * The keys are written out so that the type checker demands an entry for each cost code. Adding a
 * code to the type without adding it here fails to compile.
 */
function byCostCode<Value>(of: (code: CostCode) => Value): Record<CostCode, Value> {
  return {
    material: of('material'),
    labour: of('labour'),
    plant: of('plant'),
    subcontract: of('subcontract'),
    preliminaries: of('preliminaries'),
    other: of('other'),
  };
}

/**
 * Turns the stored lines into form values. It serves both the initial state and the edited-record
 * comparison, which must have the same shape.
 */
const budgetValues = (lines: BudgetLine[]) =>
  byCostCode((code) => {
    const line = lines.find(({ costCode }) => costCode === code);
    // A code without a line becomes null and not 0, so its field starts blank.
    return line ? currentBudget(line) : null;
  });

/**
 * Reads the stored budget, opens the form with it, then saves every filled-in code in one request.
 */
export async function editBudgetModal(project: Project): Promise<void> {
  // Kept as a function because it is needed twice: for the read below and by editedSettings, which
  // can call it again.
  const read = () => companyData.rows('GET /teamwork/projects/:projectId/budget', 'lines', { params: project });
  const stored = await forDialog(read());
  // With no result there is nothing to edit or report, so the function stops silently. A failed
  // read is different and shows an error toast.
  if (!stored) return;
  if (!stored.ok)
    return toast(
      failureText(stored, refusedAs(lang('Could not read the budget', 'Imeshindwa kusoma bajeti'))),
      'error',
    );
  // Held outside the form so that the success message can compare the starting values with those
  // submitted.
  const initial = budgetValues(stored.data);
  void openFormDialog({
    title: setBudgetLabel(),
    initial,
    record: editedSettings(read, stored.data, budgetValues),
    submit(values) {
      // Codes left blank are dropped from the request, while 0 is a real budget and stays. With
      // material 500,000, labour blank and plant 0, the lines sent are material 500,000 and plant
      // 0.
      const lines = COST_CODES.flatMap((costCode) => {
        const budgetAmount = values[costCode];
        return budgetAmount === null ? [] : { costCode, budgetAmount };
      });
      // All lines go in a single PUT, so a form left entirely blank sends an empty list.
      return companyData.call('PUT /teamwork/projects/:projectId/budget', { params: project, body: { lines } });
    },
    // Both sets of values are handed over along with the cost code labels, since a code that had a
    // budget and was then blanked is missing from the request.
    success: (_, values) =>
      savedKeeping(initial, values, byCostCode(costCodes.label), lang('Budget saved.', 'Bajeti imehifadhiwa.')),
    failure: refusedAs(lang('Could not save the budget', 'Imeshindwa kuhifadhi bajeti')),
    // The fields follow the order of COST_CODES, and each id carries its code, as in
    // pmbud_material.
    body: ({ fields }) => (
      <>
        {COST_CODES.map((code) => (
          <MoneyField
            id={`pmbud_${code}`}
            field={fields[code]}
            label={costCodes.label(code)}
            placeholder={lang('blank = no budget', 'wazi = hakuna bajeti')}
            nullable
          />
        ))}
        <FormNote>
          {lang(
            'The first budget is never overwritten. A change records a revision.',
            'Bajeti ya kwanza haifutwi. Badiliko hurekodiwa kama marekebisho.',
          )}
        </FormNote>
      </>
    ),
  });
}

/**
 * Shows four figures that may each be missing, because the server need not supply them all.
 */
function Spending({ figures: { budget, actualCost, committedCost } }: { figures: ProjectFigures }) {
  // The remainder exists only when both figures do. A budget of 1,000,000 with an actual cost of
  // 1,200,000 leaves -200,000. Committed cost is shown on its own card and is not subtracted here.
  const left = budget === undefined || actualCost === undefined ? undefined : budget - actualCost;
  // Tests for undefined, so an amount of 0 is printed as money and only a missing one gets the
  // "not set" caption.
  const shown = (amount?: number) =>
    amount === undefined ? { caption: PROJECT_WORDS.notSet() } : { value: formatMoney(amount) };
  // Only a negative remainder turns the last card to the danger tone. A missing one is treated as
  // 0 for this choice and keeps the success tone.
  return (
    <KpiStrip>
      <KpiCard label={PROJECT_WORDS.budget()} icon={Wallet} tone="info" {...shown(budget)} />
      <KpiCard
        id="pmActualCost"
        label={PROJECT_WORDS.actualCost()}
        icon={TrendingDown}
        tone="danger"
        {...shown(actualCost)}
      />
      <KpiCard
        label={lang('Committed cost', 'Gharama zilizoahidiwa')}
        icon={ReceiptText}
        tone="warning"
        {...shown(committedCost)}
      />
      <KpiCard
        label={lang('Budget left', 'Bajeti iliyobaki')}
        icon={Scale}
        tone={(left ?? 0) < 0 ? 'danger' : 'success'}
        {...shown(left)}
      />
    </KpiStrip>
  );
}

/**
 * The rows are the cost codes and not the stored lines, so a code without a budget still has its
 * row.
 */
function BudgetLines({ lines }: { lines: BudgetLine[] }) {
  const lineOf = (code: CostCode) => lines.find(({ costCode }) => costCode === code);
  // Totals are switched off when no line exists, so an unset budget is not summed up as if it were
  // zero.
  const total = lines.length > 0;
  // The current column prefers the revised amount and falls back to the first one only when no
  // revision is stored. A revision to 0 therefore shows 0, not the first budget.
  return (
    <Table<CostCode>
      label={PROJECT_WORDS.budget()}
      rows={COST_CODES}
      columns={[
        textColumn(PROJECT_WORDS.costCode(), (code) => costCodes.label(code)),
        figureColumn(lang('First budget', 'Bajeti ya kwanza'), (code) => lineOf(code)?.budgetAmount, { total }),
        figureColumn(lang('Current', 'Ya sasa'), (code) => lineOf(code)?.revisedAmount ?? lineOf(code)?.budgetAmount, {
          total,
          strong: true,
        }),
      ]}
    />
  );
}

/**
 * Holds both resources and the permission test, then arranges the cards, the tagging buttons and
 * the table.
 */
function Budget({ project: { projectId } }: { project: Project }) {
  const detail = companyData.useResource('GET /teamwork/projects/:projectId', { params: { projectId } });
  const lines = companyData.useList('GET /teamwork/projects/:projectId/budget', 'lines', { params: { projectId } });
  const seesCosts = may('viewCost');
  // Both are asked for together, though the lines are drawn inside the project's figures.
  useLayoutEffect(() => void (seesCosts && lines.load()), [lines, seesCosts]);
  // This return has to stay below the hooks, which must run in the same order on every render.
  if (!seesCosts)
    return <Notice>{lang('Your role does not include costs.', 'Jukumu lako halijumuishi gharama.')}</Notice>;
  // The lines have their own loading wrapper inside the outer one, so a failure to read them
  // leaves the figures visible.
  return (
    <Loaded resource={detail}>
      {({ project, figures }) => (
        <>
          <Spending figures={figures} />
          <ActionButtons
            actions={[
              {
                label: lang('Cost tagged to this project', 'Gharama za mradi huu'),
                icon: Tags,
                run: () => costTagModal(projectId),
              },
              may('tagCost') && {
                label: lang('Cost carrying no project', 'Gharama zisizo na mradi'),
                // The same dialog serves both buttons; UNTAGGED takes the place of a project id to
                // list cost that belongs to no project.
                run: () => costTagModal(UNTAGGED),
              },
            ]}
          />
          <Grid align="start">
            <Card flush title={`${PROJECT_WORDS.budget()} (TZS)`}>
              <Loaded resource={lines}>{(loaded) => <BudgetLines lines={loaded} />}</Loaded>
            </Card>
            <ProfitCard project={project} figures={figures} />
          </Grid>
        </>
      )}
    </Loaded>
  );
}

export function View() {
  // The edit button depends on the permission to price work, while seeing the figures depends on
  // the one to view costs.
  return (
    <ProjectScreen
      title={TITLES.budget()}
      mainAction={may('priceWork') && { label: setBudgetLabel(), icon: Pencil, run: editBudgetModal }}
      Body={Budget}
    />
  );
}
