import { Eye } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { Button } from '#ui/actions/button.tsx';
import { Tile } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Grid } from '#ui/screen/layout.tsx';

interface ViewAsChoicesProps {
  /** The member's own view has an empty key. */
  roles: readonly { key: string; label: string; work: string }[];
  viewed: string;
  choose: (key: string) => unknown;
}

/** The roles that an administrator can see the page as. */
export function ViewAsChoices({ roles, viewed, choose }: ViewAsChoicesProps) {
  return (
    <Grid gap="small">
      {roles.map(({ key, label, work }) => (
        <Tile
          key={key}
          title={key === viewed ? `${label} ✓` : label}
          description={work}
          selected={key === viewed}
          onClick={() => choose(key)}
        />
      ))}
    </Grid>
  );
}

interface ViewAsNoticeProps {
  leaveLabel: string;
  leave: () => unknown;
  children: ComponentChildren;
}

/** Stands above every section, since the viewed role may have none that leads back. */
export function ViewAsNotice({ leaveLabel, leave, children }: ViewAsNoticeProps) {
  const back = (
    <Button size="small" onClick={leave}>
      {leaveLabel}
    </Button>
  );
  return (
    <Notice tone="warning" icon={Eye} actions={back}>
      {children}
    </Notice>
  );
}
