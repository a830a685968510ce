import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { onTestFinished } from 'vitest';

/**
 * For tests: renders an element until the test ends. Returns a function that renders another element in its place.
 */
export function renderForTest(element: ReactNode): (next: ReactNode) => void {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  let isOver = false;
  onTestFinished(() => {
    isOver = true;
    root.unmount();
    container.remove();
  });
  root.render(element);
  // An answer may arrive after the end of the test.
  return (next) => isOver || root.render(next);
}
