import { readonly, ref } from 'vue'

type Action = () => void | Promise<void>

/** Holds a request until the user has agreed to the legal documents, then runs it without a second tap. */
export function useConsentGate(isRequired: () => boolean = () => true) {
  const agreed = ref(false)
  const isOpen = ref(false)
  let held: Action | null = null

  function withConsent(action: Action): void {
    if (agreed.value || !isRequired()) {
      void action()
      return
    }
    held = action
    isOpen.value = true
  }

  function decline(): void {
    held = null
    isOpen.value = false
  }

  function agree(): void {
    const action = held
    agreed.value = true
    decline()
    void action?.()
  }

  return { agreed, isConsentOpen: readonly(isOpen), withConsent, agree, decline }
}
