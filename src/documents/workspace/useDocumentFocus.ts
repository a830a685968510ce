import { useState } from 'react';
import type { PageRegion } from '../viewer/PageRegion.ts';

export type WorkspacePane = 'DOCUMENT' | 'RESULTS';

export type DocumentFocus = ReturnType<typeof useDocumentFocus>;

/** The region that a workspace shows in its document, and which side is visible on narrow screens. */
export function useDocumentFocus(initial: PageRegion | null = null) {
  const [region, setRegion] = useState(initial);
  const [pane, setPane] = useState<WorkspacePane>(initial ? 'DOCUMENT' : 'RESULTS');
  return {
    region,
    pane,
    setPane,
    /** Shows the region in the document, without switching to the document on narrow screens. */
    focus: (next: PageRegion | null) => setRegion(next && { ...next }),
    /** Switches to the document and centres the region, even if it is already focused. */
    showSource(next: PageRegion) {
      setRegion({ ...next });
      setPane('DOCUMENT');
    },
  };
}
