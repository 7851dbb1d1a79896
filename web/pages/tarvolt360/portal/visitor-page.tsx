/*
 * Lays out a visitor's page: a header with the service, title and subtitle, the page's own actions
 * beside the language toggle, and the content below at the same width.
 */
import type { ComponentChildren } from 'preact';
import { LanguageToggle } from '#shell/public/language-toggle.tsx';
import { Row } from '#ui/layout.tsx';
import '#shell/portal/portal-frame.css';

/**
 * Parsed once at load; a later change of the address does not reach it.
 */
export const addressQuery = new URLSearchParams(location.search);

interface VisitorPageProps {
  service: string;
  title: string;
  subtitle?: string;
  /**
   * Placed before the language toggle, which is shown with or without them.
   */
  actions?: ComponentChildren;
  children: ComponentChildren;
}

export function VisitorPage({ service, title, subtitle, actions, children }: VisitorPageProps) {
  return (
    <>
      <header class="portal-header">
        <Row class="portal-width" justify="between">
          <div>
            <small class="muted">{service}</small>
            <h1>{title}</h1>
            <div class="muted">{subtitle}</div>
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
