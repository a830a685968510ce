import type { User } from '../../core/contracts/accounts.ts';
import { type CableConnection, type CableEnd, CableEndInput } from '../../core/contracts/cables.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ObjectEditTools } from '../dialog/ObjectEditTools.tsx';
import { useVersionedForm } from '../forms/useVersionedForm.ts';
import { VersionedForm } from '../forms/VersionedForm.tsx';
import { useFibreWrite } from '../writing/useFibreWrite.ts';
import { MARKER_LIMITS } from './cableEnds.ts';
import { DuctLabel } from './DuctLabel.tsx';
import { writeCableEnd } from './writeCableEnd.ts';

interface Props {
  readonly projectId: string;
  readonly cable: Pick<CableConnection, 'id'>;
  /** The cable's name, for screen readers. Needed if the page also shows ends of other cables. */
  readonly cableName?: string;
  readonly end: CableEnd;
  readonly user: Pick<User, 'role'>;
}

/** Shows where a cable ends on one side, with a form for the marker, its problem and the label there. */
export function CableEndPanel({ projectId, cable, cableName, end, user }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const { marker, markerIssue, physicalLabelInstalled } = end;
  const { label, address, type } = end.endpoint;
  const title = `${t('reziz.end')} ${end.side} · ${nameObject({ label, kind: type })}`;
  const form = useVersionedForm({
    values: { marker, markerIssue: markerIssue ?? '', physicalLabelInstalled },
    numbers: { marker: MARKER_LIMITS },
    version: end.version,
    place: end.endpoint.id,
    contract: CableEndInput,
    keptAs: `cable-end:${end.id}`,
    write,
    send: (input, then) => {
      const body = { ...input, markerIssue: input.markerIssue || null };
      write.mutate(writeCableEnd({ projectId, id: cable.id }, end, body), then);
    },
  });

  return (
    <section className="panel" aria-label={cableName ? `${cableName} · ${title}` : title}>
      <h3>{title}</h3>
      <p className="soft">{cleanLabel(address, '')}</p>
      <p>
        {end.bundle?.designation ?? t('reziz.unbound')} {end.microduct && <DuctLabel duct={end.microduct} />}
      </p>
      <VersionedForm form={form}>
        <DecimalField label={t('reziz.marker')} {...form.number('marker')} />
        <label>
          {t('reziz.markerIssue')}
          <TextArea {...form.text('markerIssue')} maxLength={4000} />
        </label>
        <label>
          <input {...form.check('physicalLabelInstalled')} />
          {t('cableLabelInstalled')}
        </label>
      </VersionedForm>
      {user.role === 'ADMIN' && (
        <CollapsibleSection title={t('reziz.bindDuct')} onDemand>
          <ObjectEditTools projectId={projectId} kind="CableEnd" id={end.id} canEdit />
        </CollapsibleSection>
      )}
    </section>
  );
}
