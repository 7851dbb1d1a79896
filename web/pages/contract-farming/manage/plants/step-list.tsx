/*
 * Draws a plant's practice steps as a card, with a menu on each step and a button to add one. It
 * keeps no state and writes nothing itself: adding and editing open the step form, and deleting
 * goes to the plant actions.
 */
import { Plus, Trash2 } from 'lucide-preact';
import type { Practice } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { kept, may } from '../../oversight/rights.ts';
import { editAction } from '../actions.ts';
import { openActivityForm, openStepForm, withFarms } from '../open.ts';
import { practiceText } from '../practice-text.ts';
import { dayLabel } from '../terms.ts';
import { stepText } from './plant-words.ts';

/**
 * The steps must be the plant's full list in stored order. A sorted or filtered list would make
 * edit and delete reach the wrong step, since they receive only a position.
 */
interface StepListProps {
  plantId: string;
  steps: readonly Practice[];
  /** Where an activity recorded from a step takes place. */
  placeId?: string;
}

export function StepList({ plantId, steps, placeId }: StepListProps) {
  // Entries can be false where a right is missing, and the menu is given them as they are.
  const actionsOf = (step: Practice, position: number) => [
    may('activity.create') && {
      label: lang('Record activity', 'Rekodi shughuli'),
      icon: Plus,
      // The activity form gets the step itself, so recording does not depend on the position.
      run: () => openActivityForm({ placeId, step }),
    },
    editAction(() => openStepForm(plantId, position)),
    kept({
      label: WORDS.delete(),
      icon: Trash2,
      danger: true,
      // The import runs on the click, so showing the list does not load the actions.
      run: () => withFarms(import('./plant-actions.ts'), (plants) => plants.deleteStep(plantId, position)),
    }),
  ];

  return (
    <Card
      title={`${lang('Practice Steps', 'Hatua za Kilimo')} (${steps.length})`}
      actions={kept(
        <Button size="small" icon={Plus} onClick={() => openStepForm(plantId)}>
          {lang('Add Step', 'Ongeza Hatua')}
        </Button>,
      )}
      flush
    >
      {steps.length === 0 && <EmptyState compact>{lang('No steps yet.', 'Bado hakuna hatua.')}</EmptyState>}
      <ItemList>
        {steps.map((step, position) => (
          <Item
            key={position}
            title={practiceText(step.action)}
            detail={stepText(step)}
            trailing={
              <Row wrap={false}>
                <Badge>{dayLabel(step.day)}</Badge>
                <Menu size="small" actions={actionsOf(step, position)} />
              </Row>
            }
          />
        ))}
      </ItemList>
    </Card>
  );
}
