import { computed, ref, type Ref } from 'vue'
import { emailRule } from '@/areas/account/accountRules'
import { useChosenStar } from '@/components/stars/useChosenStar'
import { findMissing } from '@/libs/checkForm'
import { useUserSrv } from '@/state/userSrv'
import { CERTIFICATE, type CharityProject } from './charityRecord'

/**
 * Star in whose name the user donates, and the recipient of the thank-you gift: an email address for a certificate, a
 * postal address for anything else. `<DonorFields>` shows the fields.
 */
export function useDonor(project: () => CharityProject, email: Ref<string> = ref('')) {
  const userSrv = useUserSrv()
  const star = useChosenStar()
  const byEmail = computed(() => project().gyfeedback === CERTIFICATE)

  return {
    star,
    email,
    byEmail,
    /** Returns a message about the first missing field, if any. */
    async obstacle(): Promise<string | undefined> {
      if (!star.value) return '请选择关联明星'
      if (byEmail.value) {
        return findMissing({ email: email.value.trim() }, [emailRule('email')])?.error
      }
      return userSrv.needAddress()
    },
    target: () =>
      byEmail.value ? { email: email.value.trim() } : { address: userSrv.defaultAddress()! },
  }
}
