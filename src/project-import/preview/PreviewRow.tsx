import type { ReactNode } from 'react';

interface Props {
  readonly title: ReactNode;
  readonly badge: ReactNode;
  /** The object's address, or where a cable leads. */
  readonly place: ReactNode;
  /** Further details of the object. */
  readonly children: ReactNode;
  readonly action?: ReactNode;
}

/** Shows one object of the preview: as a short card on a phone, as a line on a desktop. */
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
