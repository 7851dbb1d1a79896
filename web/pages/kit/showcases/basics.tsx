/*
 * Shows the basic interface parts side by side on one grid, with made-up data. Three cards keep
 * state of their own in signals: the number of saves, the chosen status and the chosen design. The
 * others are fixed markup written straight into the grid, where a click at most raises a toast.
 * Nothing here sends a request, and no card reads another's state.
 */
import { useSignal } from '@preact/signals';
import { Banknote, Download, FileText, Pencil, Plus, Trash2 } from 'lucide-preact';
import { Button, IconButton, LinkButton } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card, Tile } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { PictureChoice, PictureChoices } from '#ui/display/picture-choice.tsx';
import { Text } from '#ui/display/text.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { Segmented, Tabs } from '#ui/screen/tabs.tsx';

/**
 * `as const` keeps each entry as its literal type instead of `string`, so that `tone` can be
 * checked against the tones a badge accepts.
 */
const TONES = ['neutral', 'accent', 'info', 'success', 'warning', 'danger', 'highlight'] as const;

/**
 * One option has a count and two have none, so both forms appear in the same row.
 */
const STATUSES = [
  { value: 'all', label: 'All', count: 57 },
  { value: 'draft', label: 'Draft' },
  { value: 'paid', label: 'Paid' },
];

/**
 * Draws the button variants, a menu and a badge for each tone. The card's description reads the
 * save counter, so it shows how often the save handler has run, even when clicks follow each other
 * quickly.
 */
function Buttons() {
  const saves = useSignal(0);
  // Counts first and waits afterwards, so the number goes up at the click and not when the save
  // ends. The returned promise lets the button see how long the work takes.
  const saveSlowly = () => {
    saves.value += 1;
    // The third argument of `setTimeout` is passed to the callback, so the promise resolves with
    // `true` after 800 ms.
    return new Promise((resolve) => setTimeout(resolve, 800, true));
  };
  return (
    <Card title="Buttons and badges" description={`Saves: ${saves.value}`}>
      <Row>
        <Button variant="primary" savedLabel="Saved" onClick={saveSlowly}>
          Save
        </Button>
        <Button icon={Plus}>New invoice</Button>
        <Button variant="ghost">Ghost</Button>
        <Button variant="danger">Delete</Button>
        <Button disabled>Disabled</Button>
        <LinkButton variant="link" href="?tab=lists">
          Link
        </LinkButton>
        <IconButton icon={Pencil} label="Edit" />
        <Menu
          label="Export"
          actions={[
            { label: 'CSV', icon: Download, run: () => toast('Exported') },
            { label: 'Discard', icon: Trash2, danger: true, startsGroup: true, run: () => toast('Refused', 'error') },
          ]}
        />
      </Row>
      <Row>
        {TONES.map((tone) => (
          <Badge tone={tone}>{tone}</Badge>
        ))}
      </Row>
    </Card>
  );
}

function Choices() {
  // One signal feeds both controls below, so a choice made in either one moves the other as well.
  const status = useSignal('all');
  // Collected once and spread into `Tabs` and `Segmented`, which therefore have to accept the same
  // props. Reading `status.value` during the render is what makes the card draw again after a
  // change.
  const choice = {
    label: 'Status',
    options: STATUSES,
    value: status.value,
    onChange: (next: string) => (status.value = next),
  };
  return (
    <Card title="Tabs, steps and progress">
      <Tabs {...choice} />
      <Segmented {...choice} />
      <Stepper steps={['Upload', 'Match columns', 'Review']} current={1} />
      <Progress label="Sending" value={32} max={57} detail="32 of 57" />
    </Card>
  );
}

function Designs() {
  // Holds the name of the chosen picture. Each picture compares its own name with it, so exactly
  // one of the two is selected, and the names must differ.
  const design = useSignal('Classic');
  return (
    <Card title="Choosing by looks">
      <PictureChoices label="Design">
        {['Classic', 'Modern'].map((name) => (
          <PictureChoice
            key={name}
            picture={<FileText size={48} />}
            name={name}
            selected={name === design.value}
            onClick={() => (design.value = name)}
          />
        ))}
      </PictureChoices>
    </Card>
  );
}

/**
 * Lays out all the cards. The amounts agree with each other: 18% of 1,000,000 is 180,000, which
 * gives the total of 1,180,000 that the timeline shows as received. The customer facts include a
 * `null` value, to show a fact that has nothing to display.
 */
export function Showcase() {
  return (
    <Grid>
      <Buttons />
      <Choices />
      <Card title="Notices">
        <Notice>Prices include VAT at 18%.</Notice>
        <Notice tone="warning" title="The period is locked" actions={<Button size="small">Unlock</Button>}>
          Entries before 30 June cannot be changed.
        </Notice>
        <Notice tone="danger">The invoice could not be sent.</Notice>
      </Card>
      <Card title="Facts" icon={FileText}>
        <Facts
          facts={[
            { label: 'Customer', value: 'Mwanza Fresh Fish Ltd' },
            { label: 'Due', value: null },
          ]}
        />
        <Facts
          layout="rows"
          facts={[
            { label: 'Subtotal', value: 'TSh 1,000,000' },
            { label: 'VAT', value: 'TSh 180,000' },
            { label: 'Total', value: 'TSh 1,180,000', strong: true },
          ]}
        />
      </Card>
      <Card title="Items" flush>
        <ItemList>
          {['Neema Mushi', 'Baraka Kileo', 'Zuhura Salim'].map((name) => (
            <Item
              leading={<Avatar name={name} />}
              title={name}
              detail="Dar es Salaam"
              trailing={
                <Text strong figure>
                  TSh 420,000
                </Text>
              }
              onClick={() => toast(name, 'info')}
            />
          ))}
        </ItemList>
      </Card>
      <Card title="Timeline">
        <Timeline
          entries={[
            {
              title: 'Payment received',
              detail: 'TSh 1,180,000 by bank transfer',
              time: 'Today',
              icon: Banknote,
              tone: 'success',
            },
            { title: 'Invoice sent', time: '3 March', tone: 'info' },
            { title: 'Draft created', time: '2 March' },
          ]}
        />
      </Card>
      <Card title="Empty">
        <EmptyState compact title="No invoices yet">
          Create your first invoice.
        </EmptyState>
      </Card>
      <Card title="Tiles and loading">
        <Tile icon={FileText} title="Profit and loss" description="Income less expenses for a period" />
        <Skeleton lines={3} />
      </Card>
      <Designs />
    </Grid>
  );
}
