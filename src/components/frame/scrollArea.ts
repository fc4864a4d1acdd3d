// The area that scrolls around a component.
import { inject, type InjectionKey, ref, type Ref } from 'vue'

export const scrollArea: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol('scroll area')
export const useScrollArea = () => inject(scrollArea, ref(null))
