/*
 * Sets what one farmer has been given beside what is expected from their contracts. FarmerCards
 * picks the farmer, FarmerCard narrows the shared input and contract lists to that farmer, and
 * both kinds of record become Line values so that one component can list and total them. Changing
 * the farmer writes the shared selection, which draws the card again.
 */
import {
  type Contract,
  contractDueDate,
  contractedQuantity,
  contractPrice,
  type Farmer,
  issuedAt,
  issuedQuantity,
  issuedValue,
} from '#contract/farming/scheme.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { idOfFarmer, nearestHarvestFarmer, recordsByFarmer } from '../farmer-rules.ts';
import { cropOf, dotted, farmerKind, inputTypeOf, isTerminated, withUnit } from '../records/record-kinds.ts';
import { contracts, farmers, inputIssues, selectedFarmerId } from '../scheme-data.ts';
import { contractStatuses, crops } from '../scheme-terms.ts';

/**
 * Limits the lines listed, not the total: with six lines the sum in the heading still covers all
 * six.
 */
const MOST_LINES = 4;

interface Line {
  title: string;
  detail: string;
  value: number;
}

function givenTo(farmer: Farmer): Line[] {
  // Inputs that have not arrived count as none, so the empty text stands in the card until they
  // do.
  return recordsByFarmer(inputIssues.data ?? [])(farmer).map((input) => ({
    title: inputTypeOf(input),
    detail: dotted(withUnit(issuedQuantity(input), input.unit), formatCalendarDate(issuedAt(input))),
    value: issuedValue(input),
  }));
}

/**
 * A function, so the contracts are read afresh on each call. Both the expected lines and the
 * choice of the next harvest leave out terminated contracts through it.
 */
const standingContracts = () => (contracts.data ?? []).filter((contract) => !isTerminated(contract));

function expectedLine(contract: Contract): Line {
  const quantity = contractedQuantity(contract);
  const status = contract.status?.toLowerCase();
  const state = status ? contractStatuses.label(status) : lang('Agreement', 'Mkataba');
  // A zero quantity says nothing useful, so the status takes its place, or the word for agreement
  // when there is no status. A quantity of 500 without a unit is shown in kg, and at a price of
  // 1,200 its value is 600,000.
  const amount = quantity ? withUnit(quantity, contract.unit || 'kg') : state;
  return {
    title: crops.label(cropOf(contract)) || lang('Harvest', 'Mavuno'),
    detail: dotted(amount, formatCalendarDate(contractDueDate(contract))),
    value: quantity * contractPrice(contract),
  };
}

function Lines({ title, lines, empty }: { title: string; lines: Line[]; empty: string }) {
  return (
    <Stack gap="small">
      <Row justify="between">
        <span class="muted">{title}</span>
        <strong>{formatMoney(sumBy(lines, ({ value }) => value))}</strong>
      </Row>
      <ShortList most={MOST_LINES} empty={empty}>
        {lines.map((line) => (
          <Item title={line.title} detail={line.detail} trailing={formatMoney(line.value)} />
        ))}
      </ShortList>
    </Stack>
  );
}

function FarmerCard({ farmer }: { farmer: Farmer }) {
  async function change() {
    const { chooseFarmer } = await import('./farmer-chooser.tsx');
    // Closing the dialog without a choice gives undefined, and the guard then leaves the current
    // selection alone.
    void chooseFarmer(idOfFarmer(farmer)).then((chosen) => chosen && (selectedFarmerId.value = idOfFarmer(chosen)));
  }
  return (
    <Card
      class="cf-farmer-cards"
      title={farmerKind.title(farmer)}
      description={farmerKind.subtitle(farmer)}
      actions={
        <Button size="small" onClick={change}>
          {lang('Change farmer', 'Badilisha mkulima')}
        </Button>
      }
    >
      <Grid align="start" gap="large">
        <Lines
          title={lang('Given', 'Alichopewa')}
          lines={givenTo(farmer)}
          empty={lang('No inputs issued yet.', 'Bado hajapewa pembejeo.')}
        />
        <Lines
          title={lang('Expected', 'Kinachotarajiwa')}
          lines={recordsByFarmer(standingContracts())(farmer).map(expectedLine)}
          empty={lang('No contract yet.', 'Bado hana mkataba.')}
        />
      </Grid>
    </Card>
  );
}

/** What one farmer was given and owes: the chosen one, else the one who harvests next. */
export function FarmerCards() {
  // Read during this component's own render, so a new choice redraws it whichever component calls
  // the function below.
  const selectedId = selectedFarmerId.value;
  return (
    <Loaded resource={farmers}>
      {(listed) => {
        // A selected id that is absent from the list matches nothing and falls through to the
        // nearest harvest. If that finds nobody either, no card is drawn.
        const farmer =
          listed.find((one) => idOfFarmer(one) === selectedId) ??
          nearestHarvestFarmer(listed, standingContracts(), Date.now());
        return farmer && <FarmerCard farmer={farmer} />;
      }}
    </Loaded>
  );
}
