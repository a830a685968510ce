import type { ReactNode } from 'react';

interface Props {
  readonly title: string;
  readonly badge: ReactNode;
  /** Where it is, or leads. */
  readonly place: ReactNode;
  /** What else is known of it. */
  readonly children: ReactNode;
  readonly action?: ReactNode;
}

/** One object of the preview: on a phone a short card, on a desktop a line. */
export function PreviewRow({ title, badge, place, children, action }: Props) {
  return (
    <li>
      <div className="name">
        <b>{title}</b> <span className="badge">{badge}</span>
      </div>
      <div>{place}</div>
      <div className="soft">{children}</div>
      {action}
    </li>
  );
}
