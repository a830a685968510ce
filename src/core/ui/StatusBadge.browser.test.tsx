import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from './renderForTest.ts';
import { StatusBadge } from './StatusBadge.tsx';

it.each([
  ['BLOCKED', undefined, 'blocked', 'Blockiert'],
  ['ACTIVE', undefined, 'active', 'In Bearbeitung'],
  ['ARCHIVED', undefined, 'archived', 'Archiviert'],
  ['SOMETHING_NEW', undefined, 'something_new', 'SOMETHING_NEW'],
  ['ACTIVE', 'Läuft', 'active', 'Läuft'],
])('shows the status %s with the label %s', async (status, label, tone, text) => {
  renderForTest(<StatusBadge status={status} label={label} />);
  await expect.element(page.getByText(text)).toHaveClass('badge', tone);
});
