import { type ComponentType, useEffect, useState } from 'react';
import { isAndroidShell } from '../../core/platform/isAndroidShell.ts';

/** Offers newer builds of the Android package, beside whatever is on screen. A browser loads nothing of it. */
export function AppUpdate() {
  const [Dialog, setDialog] = useState<ComponentType>();
  useEffect(() => {
    if (!isAndroidShell()) return;
    import('./AndroidUpdateDialog.tsx').then(
      ({ AndroidUpdateDialog }) => setDialog(() => AndroidUpdateDialog),
      () => undefined, // The work goes on without it; the next start tries again.
    );
  }, []);
  return Dialog && <Dialog />;
}
