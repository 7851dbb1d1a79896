/*
 * Shows how much of the workspace setup is finished, with one card for each area. View reads the
 * workspace as a single result, setupAreas turns that into a list, and SetupOverview derives its
 * figures from the list and draws the cards. Nothing here keeps state of its own: the counts
 * follow from the done flags at each render, and a card's button only leads to the section that
 * manages its area.
 */
import { CircleCheck, CircleDashed } from 'lucide-preact';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { useResource } from '#core/requests/resource.ts';
import { companyName } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { readWorkspace, type SetupArea, setupAreas } from './setup-areas.ts';
import './dashboard.css';

/**
 * The done flag alone picks the class, tone, icon, badge text and link text, so these cannot
 * disagree. The link calls showSection with the area's tab in both states.
 */
function AreaCard({ tab, icon, name, description, done }: SetupArea) {
  return (
    <Card
      class={classNames('setup-area', done ? 'done' : 'pending')}
      icon={icon}
      title={name}
      description={description}
    >
      <Row justify="between">
        <Badge tone={done ? 'success' : 'warning'} icon={done ? CircleCheck : CircleDashed}>
          {done ? lang('Configured', 'Imesanidiwa') : lang('Action needed', 'Inahitaji hatua')}
        </Badge>
        <Button variant="link" size="small" onClick={() => showSection(tab)}>
          {done ? lang('Manage →', 'Dhibiti →') : lang('Set up now →', 'Sanidi sasa →')}
        </Button>
      </Row>
    </Card>
  );
}

/**
 * All figures come from the areas it is given, so an area left out of the list lowers the total
 * too. With 6 of 8 areas done it shows 75% and 2 remaining; with 6 of 6 it shows 100% and the
 * finished title. The tab doubles as the key of a card and must be unique in the list.
 */
function SetupOverview({ areas }: { areas: SetupArea[] }) {
  const total = areas.length;
  const done = areas.filter((area) => area.done).length;
  const percent = wholePercentOf(done, total);
  const title =
    percent === 100
      ? lang('Your workspace is fully set up 🎉', 'Eneo lako limesanidiwa kikamilifu 🎉')
      : lang('Finish setting up your workspace', 'Maliza kusanidi eneo lako la kazi');
  // Serves as both the card's description and the progress bar's label, so the two tell the same
  // numbers.
  const count = lang(
    `${done} of ${total} areas configured · ${total - done} remaining`,
    `${done} kati ya ${total} yamesanidiwa · ${total - done} yamebaki`,
  );
  return (
    <>
      <Card
        title={title}
        description={count}
        actions={
          <strong id="setup-ring-pct" class="setup-percent figure">
            {percent}%
          </strong>
        }
      >
        <Progress label={count} value={percent} tone={percent === 100 ? 'success' : 'accent'} />
      </Card>
      <Grid id="setup-kpi-grid" columns={3}>
        {areas.map((area) => (
          <AreaCard key={area.tab} {...area} />
        ))}
      </Grid>
    </>
  );
}

/**
 * The areas are worked out inside the Loaded callback, so setupAreas gets a whole workspace and
 * its texts are chosen at render time.
 */
export function View() {
  const workspace = useResource(readWorkspace);
  return (
    <Screen title={WORDS.settings()} description={companyName()}>
      <Loaded resource={workspace}>{(read) => <SetupOverview areas={setupAreas(read)} />}</Loaded>
    </Screen>
  );
}
