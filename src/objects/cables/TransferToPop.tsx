import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type CableConnection, PopTransferInput } from '../../core/contracts/cables.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { cablePath } from '../../editing/cables/cablePath.ts';
import { cableQuery } from '../../editing/cables/cableQueries.ts';
import { RepeatableForm } from '../../editing/forms/RepeatableForm.tsx';
import { useHasUnsavedInput } from '../../editing/forms/useHasUnsavedInput.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { ObjectTypePicker } from '../../editing/pickers/ObjectTypePicker.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly cable: CableConnection;
}

const draftKey = ({ id }: Pick<CableConnection, 'id'>) => `cable-transfer:${id}`;

/** Connects one end of a cable to a POP: for cables that come from a POP but were recorded without it. */
export function TransferToPop({ cable }: Props) {
  const { t } = useTexts();
  // If a colleague has connected a POP first, the form stays open and shows that the user's input was refused.
  const isBegun = useHasUnsavedInput(draftKey(cable));
  if (!isBegun && (cable.popId !== null || cable.origin !== 'POP')) return null;
  return (
    <CollapsibleSection title={t('pop.transfer')} onDemand>
      <p className="soft">{t('pop.transferHint')}</p>
      <Transfer cable={cable} />
    </CollapsibleSection>
  );
}

// Includes the objects at both ends: if a colleague moves an end after the user has confirmed the transfer, the
// form keeps the old version, and the server refuses the transfer.
const Confirmed = PopTransferInput.extend({ endpointIds: z.array(z.string()) });
const ConfirmedWithWork = Confirmed.extend({ acknowledgeCompletedWork: z.literal(true) });

function Transfer({ cable }: Props) {
  const { t } = useTexts();
  const { projectId, id, ends, version, hasCompletedWork } = cable;
  const write = useFibreWrite();
  const form = useVersionedForm({
    values: {
      popId: '',
      side: 'B',
      reason: '',
      confirmed: false,
      acknowledgeCompletedWork: false,
      endpointIds: ends.map(({ endpoint }) => endpoint.id),
    },
    version,
    contract: hasCompletedWork ? ConfirmedWithWork : Confirmed,
    keptAs: draftKey(cable),
    write,
    send({ endpointIds: _, ...input }, then) {
      const path = apiPath`/projects/${projectId}/connections/${id}/transfer-to-pop`;
      const outcome = searchChange(cableQuery(cable), ({ popId }) => popId === input.popId);
      write.mutate(
        serverWrite<PopTransferInput>('POST', path, input, outcome, { versionOf: cablePath(cable) }),
        then,
      );
    },
  });
  function reload() {
    if (cable.popId !== null) return form.discard();
    form.reload();
    // The user gave these confirmations for the cable's previous state.
    form.change({ confirmed: false, acknowledgeCompletedWork: false });
  }

  return (
    <RepeatableForm
      form={{ ...form, reload }}
      write={write}
      canSave={form.values.popId !== ''}
      saveLabel={t('pop.transfer')}
    >
      <label>
        {t('reziz.end')}
        <select {...form.text('side')}>
          {ends.map(({ side, endpoint: { label, address, type } }) => (
            <option key={side} value={side}>
              {[side, nameObject({ label, kind: type }), cleanLabel(address, '')].filter(Boolean).join(' · ')}
            </option>
          ))}
        </select>
      </label>
      <ObjectTypePicker
        projectId={projectId}
        type="POP"
        value={form.values.popId}
        onChange={(popId) => form.change({ popId })}
      />
      <label>
        {t('pop.transferReason')}
        <TextArea {...form.text('reason')} maxLength={4000} required />
      </label>
      <label>
        <input {...form.check('confirmed')} required />
        {t('pop.transferConfirm')}
      </label>
      {hasCompletedWork && (
        <label>
          <input {...form.check('acknowledgeCompletedWork')} required />
          {t('pop.transferCompleted')}
        </label>
      )}
    </RepeatableForm>
  );
}
