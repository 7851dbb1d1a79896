import { Badge } from '#ui/display/badge.tsx';
import { dataOf, type Loadable } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';

/** One of several short lists on a screen: under its title and count, without search or pages. */
export function TitledList<Item>({
  title,
  ...list
}: RecordListProps<Item> & { title: string; source: Loadable<Item[]> }) {
  const count = dataOf(list.source)?.length;
  const heading = (
    <Row>
      <h2>{title}</h2>
      {count !== undefined && <Badge>{count}</Badge>}
    </Row>
  );
  return <RecordList<Item> {...list} label={title} search={false} paged={false} heading={heading} />;
}
