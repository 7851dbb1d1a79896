/*
 * Shows one card per report in a fixed list, with a button for each kind of output, and runs the
 * chosen pair for a single branch. The card gives the report id and the button gives the output;
 * run adds the branch id as a filter, so the user does not choose a branch.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The keys are handed to runReport unchanged as report ids, so changing one changes which report
 * is asked for. The texts beside them are only the English and Swahili labels.
 */
const reports = vocabulary({
  'biz.branch_performance': ['Branch Performance', 'Utendaji wa Tawi'],
  'biz.officer_performance': ['Officer Performance (this branch)', 'Utendaji wa Afisa'],
  'biz.disb_vs_coll': ['Disbursement vs Collection', 'Utoaji dhidi ya Ukusanyaji'],
  'biz.revenue': ['Revenue Summary', 'Mapato'],
  'biz.cash_position': ['Cash Position', 'Hali ya Pesa'],
  'loan.aging': ['Loan Aging', 'Umri wa Mikopo'],
  'risk.par_30': ['PAR 30', 'PAR 30'],
  'risk.par_90': ['PAR 90', 'PAR 90'],
  'risk.arrears': ['Arrears Report', 'Madeni'],
  'pay.daily': ['Daily Collection', 'Ukusanyaji wa Kila Siku'],
  'pay.monthly': ['Monthly Collection', 'Ukusanyaji wa Kila Mwezi'],
  'pay.officer_collections': ['Collections by Officer', 'Ukusanyaji kwa Afisa'],
  'cust.list_active': ['Active Clients (this branch)', 'Wateja Hai'],
  'cust.list_arrears': ['Clients with Arrears', 'Wateja wenye Madeni'],
  'comp.kyc_completion': ['KYC Completion', 'KYC'],
});

/**
 * These keys are the output values that runReport receives, and the type of run's second argument
 * is taken from them.
 */
const outputs = vocabulary({
  preview: ['Preview', 'Tazama'],
  excel: ['Excel', 'Excel'],
  pdf: ['PDF', 'PDF'],
  print: ['Print', 'Chapisha'],
});

export function BranchReports({ branchId }: { branchId: string }) {
  // The report code is imported on the first click and reused after that. PDF on the PAR 30 card
  // becomes runReport('risk.par_30', 'pdf', { filters: { branchId } }).
  const run = async (id: string, output: (typeof outputs.values)[number]) =>
    (await import('../../reports/run-report.ts')).runReport(id, output, { filters: { branchId } });
  return (
    <Stack>
      <Text tone="neutral">
        {lang(
          "Click any report — the branch filter is pre-applied so you see only this branch's data.",
          'Bofya ripoti ili kuiendesha. Kichungi cha tawi kimewekwa kabla — utaona data ya tawi hili tu.',
        )}
      </Text>
      <Grid>
        {reports.options().map(({ value: id, label }) => (
          <Card key={id} title={label}>
            <Row gap="tight">
              {outputs.options().map((output) => (
                <Button key={output.value} size="small" onClick={() => run(id, output.value)}>
                  {output.label}
                </Button>
              ))}
            </Row>
          </Card>
        ))}
      </Grid>
    </Stack>
  );
}
