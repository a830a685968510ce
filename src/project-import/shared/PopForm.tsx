import { RunButton } from '../../core/ui/RunButton.tsx';
import './popReview.css';
import type { ImportPhysicalType } from '../../core/contracts/importModel.ts';
import type { PopNode, PopReview } from '../../core/contracts/projectImports.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { SendReview } from './SendReview.ts';
import { useEdits } from './useEdits.ts';

export const PHYSICAL_TYPES: Readonly<Record<ImportPhysicalType, string>> = { POP: 'PoP', MFG: 'MFG' };

interface Props {
  readonly node: Omit<PopNode, 'reviewStatus'>;
  readonly isDisabled: boolean;
  /** Whether this is the next item that the user has to decide. Its main button is then highlighted. */
  readonly isNext: boolean;
  readonly onReview: SendReview<PopReview>;
}

/** Corrects, confirms or rejects a POP that the service has recognised or created by itself. */
export function PopForm({ node, isDisabled, isNext, onReview }: Props) {
  const { t } = useTexts();
  const { designation, physicalType, address = '' } = node;
  const { fields, edit, forgetSent } = useEdits(`pop:${node.id}`, { designation, address, physicalType });

  function review(decision: 'EDIT' | 'CONFIRM') {
    const { address: typed, ...others } = fields;
    // An unknown address is left out unless the user has entered one, so that the service doesn't store an empty
    // one.
    const isKnown = typed !== '' || node.address !== undefined;
    onReview({ decision, nodeId: node.id, ...others, ...(isKnown && { address: typed }) }, forgetSent);
  }

  return (
    <form
      className="import-pop"
      onSubmit={(event) => {
        event.preventDefault();
        review('EDIT');
      }}
    >
      <div className="fields">
        <TextField
          label={t('projectImport.partial.popName')}
          maxLength={120}
          value={fields.designation}
          onChange={({ target }) => edit({ designation: target.value })}
        />
        <TextField
          label={t('projectImport.partial.popAddress')}
          maxLength={500}
          value={fields.address}
          onChange={({ target }) => edit({ address: target.value })}
        />
        <label>
          {t('projectImport.partial.popType')}
          <select
            value={fields.physicalType}
            onChange={({ target }) => edit({ physicalType: target.value === 'MFG' ? 'MFG' : 'POP' })}
          >
            <option value="POP">{PHYSICAL_TYPES.POP}</option>
            <option value="MFG">{PHYSICAL_TYPES.MFG}</option>
          </select>
        </label>
      </div>
      <div className="actions">
        <RunButton
          className={isNext ? 'primary' : undefined}
          disabled={isDisabled}
          onClick={() => review('CONFIRM')}
        >
          {t('projectImport.partial.confirm')}
        </RunButton>
        <RunButton type="submit" disabled={isDisabled}>
          {t('projectImport.partial.savePop')}
        </RunButton>
        <RunButton
          className="danger"
          disabled={isDisabled}
          onClick={() => onReview({ decision: 'REJECT', nodeId: node.id })}
        >
          {t('projectImport.partial.reject')}
        </RunButton>
      </div>
    </form>
  );
}
