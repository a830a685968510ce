import { type ReactNode, useState } from 'react';
import { OfflineDataContext, useOfflineData } from '../offline/hooks/useOfflineData.ts';

interface Props {
  readonly isHeld: boolean;
  readonly children: ReactNode;
}

/**
 * Keeps a screen that is hidden behind a notice from switching to the device's data, which would rebuild its forms.
 */
export function HeldOfflineData({ isHeld, children }: Props) {
  const current = useOfflineData();
  const [held, setHeld] = useState(current);
  if (!isHeld && held !== current) setHeld(current);
  return <OfflineDataContext value={isHeld ? held : current}>{children}</OfflineDataContext>;
}
