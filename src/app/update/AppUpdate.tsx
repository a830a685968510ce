import { type ComponentType, useEffect, useState } from 'react';
import { isAndroidShell } from '../../core/platform/isAndroidShell.ts';

/** Offers newer builds of the Android app. The dialog's module is only loaded in the Android shell. */
export function AppUpdate() {
  const [Dialog, setDialog] = useState<ComponentType>();
  useEffect(() => {
    if (!isAndroidShell()) return;
    import('./AndroidUpdateDialog.tsx').then(
      ({ AndroidUpdateDialog }) => setDialog(() => AndroidUpdateDialog),
      () => undefined, // An update isn't urgent: the next start of the app tries again.
    );
  }, []);
  return Dialog && <Dialog />;
}
