import { Check, RefreshCw, TriangleAlert, Upload, WifiOff } from 'lucide-react';
import type { SyncIndicatorKind } from '../sync/syncIndicator.ts';

const icons = {
  offline: WifiOff,
  syncing: RefreshCw,
  error: TriangleAlert,
  pending: Upload,
  synced: Check,
  unknown: WifiOff,
};

export function SyncIcon({ kind, size }: { readonly kind: SyncIndicatorKind; readonly size: number }) {
  const Icon = icons[kind];
  return <Icon size={size} className={kind === 'syncing' ? 'spinning' : undefined} aria-hidden />;
}
