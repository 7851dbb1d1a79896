import type { ComponentChildren } from 'preact';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';

interface RecordDescription {
  id: string;
  title: string;
  badge?: BadgeLook;
  facts: OptionalItems<Fact>;
  /** Under the facts. */
  more?: ComponentChildren;
  actions: OptionalItems<Action>;
}

/** The detail view of a record without lines: a customer, a payment, an advance. `describe` is called while drawing. */
export function showRecord(describe: (close: () => void) => RecordDescription): void {
  void openDialog((close) => {
    const { id, title, badge, facts, more, actions } = describe(() => close());
    const footer = (
      <>
        <ActionButtons actions={actions} inline={isPhoneLayout.value ? 1 : 4} size="medium" />
        <CancelButton>{WORDS.close()}</CancelButton>
      </>
    );
    return (
      <Dialog id={id} title={title} actions={badge && <Badge tone={badge.tone}>{badge.label}</Badge>} footer={footer}>
        <Stack>
          <Facts facts={facts} />
          {more}
        </Stack>
      </Dialog>
    );
  });
}
