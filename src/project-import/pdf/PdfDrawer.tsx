import { useLayoutEffect, useRef } from 'react';
import { ImportPdfViewer } from './onDemand.ts';
import type { PdfFocusTarget } from './PdfFocusTarget.ts';

interface Props {
  readonly sessionId: string;
  readonly focusTarget: PdfFocusTarget;
  readonly onClose: () => void;
}

/** The source PDF over the step that asked for it. The keys go on in it, and then where they were. */
export function PdfDrawer(props: Props) {
  const drawer = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const asker = document.activeElement;
    drawer.current?.focus();
    return () => {
      if (asker instanceof HTMLElement) asker.focus();
    };
  }, []);
  return (
    <aside
      ref={drawer}
      className="import-drawer"
      tabIndex={-1}
      onKeyDown={({ key }) => key === 'Escape' && props.onClose()}
    >
      <ImportPdfViewer {...props} />
    </aside>
  );
}
