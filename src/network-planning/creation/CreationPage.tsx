import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { BackLink } from '../../editing/BackLink.tsx';

interface Props {
  readonly title: string;
  /** The step of planning that leads here. */
  readonly step: 'kvz' | 'muffen' | 'popEvs' | 'cables';
  readonly children: ReactNode;
}

/** The frame of a form that adds something to the network. */
export function CreationPage({ title, step, children }: Props) {
  const { id } = useParams();
  return (
    <>
      <BackLink to={`/projects/${id}/network-planning/${step}`} label="planningFlow.title" />
      <PageHeader title={title} />
      <section className="panel">{children}</section>
    </>
  );
}
