import { useEffect, useState } from 'react'
import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { TaxLine } from '#/net/clients/jobRows'

type AskTaxes = (params: { _path: Id }, onAnswer: (reply: { tax?: TaxLine[] } | undefined) => void) => void

/** The single taxes of a job, in the editions that list them. */
export function useTaxDetails(jobId: Id, askTaxes: AskTaxes): FareBreakdown['taxDetailsList'] {
  const [taxes, setTaxes] = useState<FareBreakdown['taxDetailsList']>()
  useEffect(() => {
    if (!EditionConfig.showTaxDetailsInFareBreakdown) return
    askTaxes({ _path: jobId }, reply => {
      if (reply?.tax?.length)
        setTaxes(reply.tax.map(({ title, tax_amount }) => ({ name: title, value: tax_amount })))
    })
  }, [jobId, askTaxes])
  return taxes
}
