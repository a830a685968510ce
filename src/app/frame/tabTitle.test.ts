/*
 * Checks how the tab title is put together from the page's heading and the screen's name, and
 * which name is announced for an address. The expected values are the German texts.
 */
import { expect, test } from 'vitest';
import { screenName, tabTitle } from './tabTitle.ts';

// The brand appears once even where it is also the screen's name, as at '/nowhere'. A heading that
// already contains the name, such as 'Projektkarte: Auenviertel', isn't followed by it again.
test.each([
  ['/home', 'Start', 'Start – Duderedi Zuziv'],
  ['/projects', 'Ihre Projekte', 'Ihre Projekte – Duderedi Zuziv'],
  ['/browse/kvz', 'KVz', 'KVz – Duderedi Zuziv'],
  ['/nowhere', '', 'Duderedi Zuziv'],
  ['/projects/P', 'Auenviertel', 'Auenviertel – Projekt – Duderedi Zuziv'],
  ['/projects/P/members', 'Auenviertel', 'Auenviertel – Zugriffe – Duderedi Zuziv'],
  ['/projects/P/reports', 'Auenviertel', 'Auenviertel – Berichte – Duderedi Zuziv'],
  ['/projects/P/map', 'Projektkarte: Auenviertel', 'Projektkarte: Auenviertel – Duderedi Zuziv'],
  ['/projects/P/kvz/K/photos', 'KVz 1', 'KVz 1 – Fotos – Duderedi Zuziv'],
  ['/projects/P/kvz/K/photos', '', 'Fotos – Duderedi Zuziv'],
])('the tab of %s with the heading "%s" is titled %s', (path, heading, title) => {
  expect(tabTitle(path, heading)).toBe(title);
});

// These addresses have only a general title, so the name comes from a path segment: the allocation
// screen is named after its section 'kvz'.
test.each([
  ['/browse/muffen', 'Muffen'],
  ['/browse/access', 'Projekte und Zugriffe'],
  ['/projects/P/members', 'Zugriffe'],
  ['/projects/P/kvz/K/allocate/M/C', 'KVz'],
  ['/nowhere', 'Duderedi Zuziv'],
])('the screen at %s is announced as %s', (path, name) => {
  expect(screenName(path)).toBe(name);
});
