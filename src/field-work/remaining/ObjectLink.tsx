import type { MouseEvent, ReactNode } from 'react';
import { Link } from 'react-router';
import type { WorkObject } from '../../core/contracts/work.ts';
import type { ObjectListProps } from './ObjectListProps.ts';

interface Props extends Pick<ObjectListProps, 'linkTo' | 'onOpen'> {
  readonly object: WorkObject;
  readonly children: ReactNode;
}

/** A real link, so that the object can also be opened in a new tab. A plain click calls `onOpen` instead. */
export function ObjectLink({ object, linkTo, onOpen, children }: Props) {
  function open(event: MouseEvent) {
    if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
    event.preventDefault();
    onOpen(object);
  }
  return (
    <Link to={linkTo(object)} onClick={open}>
      {children}
    </Link>
  );
}
