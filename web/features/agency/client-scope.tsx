import { Briefcase } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import type { AgencyClient } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { type Action, Menu } from '#ui/actions/menu.tsx';
import { Avatar } from '#ui/display/avatar.tsx';
import { Row } from '#ui/screen/layout.tsx';

interface ClientScopeProps {
  ids: Record<'menu' | 'banner' | 'reset', string>;
  clients: readonly AgencyClient[];
  chosen: AgencyClient | undefined;
  /** Without an id all clients are shown. */
  onChoose: (clientId?: string) => void;
  words: {
    all: string;
    /** Heads the list of clients. */
    heading: string;
    /** Before the chosen client's name, and what is then shown after it. */
    before: string;
    after: string;
  };
  /** Stands for the agency itself while all clients are shown. */
  agencyMark?: ComponentChildren;
  moreActions?: Action[];
}

/** Chooses for which of an agency's clients the page is shown, and says so. */
export function ClientScope({ ids, clients, chosen, onChoose, words, agencyMark, moreActions = [] }: ClientScopeProps) {
  return (
    <Row>
      {chosen ? <Avatar size="small" name={chosen.name} src={chosen.logoUrl} /> : agencyMark}
      <Menu
        id={ids.menu}
        size="small"
        icon={Briefcase}
        label={chosen?.name ?? words.all}
        actions={[
          { heading: words.heading, label: words.all, checked: !chosen, run: () => onChoose() },
          ...clients.map(({ clientId, name }) => ({
            label: name,
            checked: clientId === chosen?.clientId,
            run: () => onChoose(clientId),
          })),
          ...moreActions,
        ]}
      />
      {chosen && (
        <Row id={ids.banner}>
          <span class="muted">
            {words.before} <strong>{chosen.name}</strong>
            {words.after}
          </span>
          <Button id={ids.reset} variant="link" onClick={() => onChoose()}>
            {lang('View all clients', 'Ona wateja wote')}
          </Button>
        </Row>
      )}
    </Row>
  );
}
