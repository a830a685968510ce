import { Check, TriangleAlert, Upload, X } from 'lucide-react';
import type { ReactNode } from 'react';

export type Delivery = 'waiting' | 'attention' | 'delivered' | 'discarded';

interface Props {
  readonly delivery: Delivery;
  readonly role?: 'status';
  readonly children: ReactNode;
}

const looks = {
  waiting: { color: 'pending', icon: Upload },
  attention: { color: 'attention', icon: TriangleAlert },
  delivered: { color: 'completed', icon: Check },
  discarded: { color: '', icon: X },
};

/**
 * An entry's delivery state: amber while pending, solid red if it needs attention, green only once on the server.
 */
export function DeliveryBadge({ delivery, role, children }: Props) {
  const { color, icon: Icon } = looks[delivery];
  return (
    <span role={role} className={`badge ${color}`}>
      <Icon size={14} aria-hidden />
      {children}
    </span>
  );
}
