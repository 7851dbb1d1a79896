/*
 * Lays out a public page as a header above its content, with no session, sign-out or state of its
 * own. It shares its stylesheet and class names with `PortalFrame`, so a change to those styles
 * shows in both.
 */
import type { ComponentChildren } from 'preact';
import { Row } from '#ui/screen/layout.tsx';
import { LanguageToggle } from '../public/language-toggle.tsx';
import './portal-frame.css';

interface VisitorPageProps {
  /** Above the title. */
  service?: string;
  title: string;
  subtitle?: string;
  /**
   * Drawn before the language toggle. The header row may wrap only when these are given.
   */
  actions?: ComponentChildren;
  children: ComponentChildren;
}

/** A page for people who do not sign in, with the look of a portal. */
export function VisitorPage({ service, title, subtitle, actions, children }: VisitorPageProps) {
  return (
    <>
      <header class="portal-header">
        <Row class="portal-width" justify="between" wrap={Boolean(actions)}>
          <div>
            {service && <small class="muted">{service}</small>}
            <h1>{title}</h1>
            {subtitle && <div class="muted">{subtitle}</div>}
          </div>
          <Row gap="tight">
            {actions}
            <LanguageToggle />
          </Row>
        </Row>
      </header>
      <main class="portal-width portal-main">{children}</main>
    </>
  );
}
