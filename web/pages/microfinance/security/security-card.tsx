/*
 * Lays out a list of security records as a card with a status badge, files and an action menu on
 * each row. It knows nothing about guarantors or collateral: the caller's describe turns a row
 * into text, files and actions, and Loaded hands over the rows once they are there.
 */
import { Plus } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { statusLook } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { type Action, Menu } from '#ui/actions/menu.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { type Loadable, Loaded } from '#ui/feedback/loaded.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { mfCan } from '../access.ts';

interface SecurityCardProps<Row> {
  title: string;
  source: Loadable<Row[]>;
  empty: string;
  failed?: string;
  add: Action;
  describe: (row: Row) => {
    id: string;
    title: string;
    detail: string;
    files: ComponentChildren;
    actions: OptionalItems<Action>;
  };
  /** Further controls, beside the add button. */
  children?: ComponentChildren;
}

/** The guarantors or the collateral of one application or client. */
export function SecurityCard<Row extends { status: string }>({ add, ...props }: SecurityCardProps<Row>) {
  // Without this permission the add button and the row menus are gone, but the rows, their files
  // and the caller's extra controls stay visible.
  const mayChange = mfCan('manage_clients');

  function item(row: Row) {
    const { id, title, detail, files, actions } = props.describe(row);
    // The status is read from the row and not from describe, which is why the type parameter
    // demands a status field.
    const { label, tone } = statusLook(row.status);
    const below = (
      <Stack gap="small" align="start">
        {detail}
        <Badge tone={tone}>{label}</Badge>
        {files}
      </Stack>
    );
    return (
      <Item key={id} title={title} detail={below} trailing={mayChange && <Menu size="small" actions={actions} />} />
    );
  }

  const controls = (
    <>
      {props.children}
      {mayChange && (
        <Button size="small" icon={Plus} onClick={() => void add.run()}>
          {add.label}
        </Button>
      )}
    </>
  );
  return (
    <Card title={props.title} actions={controls}>
      <Loaded resource={props.source} failed={props.failed}>
        {(rows) =>
          rows.length > 0 ? <ItemList>{rows.map(item)}</ItemList> : <Text tone="neutral">{props.empty}</Text>
        }
      </Loaded>
    </Card>
  );
}
