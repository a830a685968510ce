import { useState } from 'react';
import type { PageRegion } from '../viewer/PageRegion.ts';

export type WorkspacePane = 'DOCUMENT' | 'RESULTS';

export type DocumentFocus = ReturnType<typeof useDocumentFocus>;

/** What a workspace shows in its document, and which of its two sides is in front on a narrow screen. */
export function useDocumentFocus(initial: PageRegion | null = null) {
  const [region, setRegion] = useState(initial);
  const [pane, setPane] = useState<WorkspacePane>(initial ? 'DOCUMENT' : 'RESULTS');
  return {
    region,
    pane,
    setPane,
    /** Turns to the place without leaving the results. */
    focus: (next: PageRegion | null) => setRegion(next && { ...next }),
    /** Each press turns to the place and centres it, also the same one again. */
    showSource(next: PageRegion) {
      setRegion({ ...next });
      setPane('DOCUMENT');
    },
  };
}
